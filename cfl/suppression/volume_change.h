#pragma once

#include "fr/cfl/chains.h"

/// Made before blends are removed, to judge the body that comes out. Faces around them may well meet on the
/// wrong side, in a sound body that nobody asked for.
class VolumeChange {
 public:
  explicit VolumeChange(const MOD_BODY& body);

  /// The body has grown where the chains took edges off, and shrunk where they filled corners.
  bool Suits(const AFRList<CflChain*>& chains) const;

 private:
  const MOD_BODY m_body;
  double m_before = 0;
  bool m_isKnown;
};
