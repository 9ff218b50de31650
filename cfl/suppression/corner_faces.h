#pragma once

#include "fr/cfl/chains.h"

/// Blends by their faces.
class BlendsByFace {
 public:
  BlendsByFace() = default;
  explicit BlendsByFace(const AFRList<CflChain*>& chains);
  /// Null for a face that is no blend.
  CflFeature* At(const FRFACE& face) const;

 private:
  FRMap<FRFACE, CflFeature*> m_blends;
};

/// The free-form faces in which the chain's blends run into others. They mean nothing without them, so they
/// have to go as well. Some look like a chamfer that leans on the end of another, and are a chain of their own.
AFREntList<FRFACE> FindCornerFaces(const CflChain& chain, const BlendsByFace& blends);
