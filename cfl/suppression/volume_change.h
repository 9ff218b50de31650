#pragma once

#include "fr/cfl/chains.h"

/// Made before blends are removed, to judge the body that comes out. Faces around them may well meet on the
/// wrong side, in a sound body that nobody asked for.
class VolumeChange {
 public:
  explicit VolumeChange(const AFREntList<FRFACE>& gone);

  /// Nothing that is taken off changes the body far beyond what lies around it, as a face does whose new outline runs
  /// off.
  bool IsInProportion() const;
  /// And the body has grown where the chains took edges off, and shrunk where they filled corners.
  bool Suits(const AFRList<CflChain*>& chains) const;

 private:
  /// What the faces bound, seen from a point among them. The rest of the body, which may be large, stays.
  double Volume(double* sizes = nullptr) const;

  MODENT_LIST m_faces;  // those that go and those around them
  FRPosition m_apex;
  double m_before = 0, m_noise = 0, m_most = 0;
};
