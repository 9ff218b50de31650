#pragma once

#include "modeler/healing/requests/face_groups.h"

/// The two faces between which a strip lies, as a bevel or a round does. They come to meet along it when it goes. But
/// where it ends in an inner corner, the strip beside it may run on instead, over one of them or through the other.
class StripSupports {
 public:
  /// Finds none where these faces are anything else.
  explicit StripSupports(const FaceGroup& gone);
  bool HaveMet() const;
  /// 1 on an outer edge, where the part gains when the strip goes, -1 in an inner corner, where it loses, 0 when that
  /// can't be told.
  int Direction() const { return m_direction; }

 private:
  MDLFace *m_one = nullptr, *m_other = nullptr;
  double m_length = 0;  // of the strip
  int m_direction = 0;
};
