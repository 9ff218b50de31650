#pragma once

#include "fr/cfl/chains.h"

struct BlendFaceItem;

/// One side of an edge of a blend face: what it is for the face, and whether a step of the
/// suppression takes care of it.
struct BlendSide {
  CflCoedgeType kind = CflCoedgeType::None;
  int support = 0;  // 1 or 2 for sides along a support
  bool is_claimed = false;
  BlendFaceItem* claimer = nullptr;

  bool IsSupport() const { return IsCflSupportCoedgeType(kind) != 0; }
};

/// The sides of the blend faces of some features, by coedge, and which face belongs to which feature.
class BlendSides {
 public:
  void Add(const AFRList<CflFeature*>& features);

  /// Null for an edge of none of the faces. The far side of a face's edge is there too.
  BlendSide* Find(const MOD_COEDGE& coedge) { return m_sides.Find(coedge); }
  const CflFeature* FeatureOf(const MOD_FACE& face) const;
  /// Whether every side of the feature's face is taken care of.
  bool AreAllClaimed(const CflFeature& feature);

 private:
  void Add(CflFeature& feature);
  BlendSide& SideOf(const MOD_COEDGE& coedge);

  FRMap<FRCOEDGE, BlendSide> m_sides;
  FRMap<FRFACE, CflFeature*> m_features;
};
