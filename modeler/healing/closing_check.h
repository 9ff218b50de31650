#pragma once

#include "modeler/healing/drop_loops.h"

/// What is there before faces are removed, to judge the body that comes out. Algorithms
/// call it success when they made some valid body, wanted or not.
class ClosingCheck {
 public:
  explicit ClosingCheck(const std::vector<MDLFace*>& gone, const FaceSet& set);

  /// Only faces round the gap have changed or joined, their loops are sound, and material
  /// was added to a hollow or taken from a bump.
  bool Allows(const std::vector<MDLFace*>& touched) const;

  /// The grown faces run into nothing that was beyond the gap.
  bool IsClear(const std::vector<MDLFace*>& touched) const;

 private:
  double VolumeOf(const MDLFace* face) const;

  MDLBody* m_body;
  FRBox m_gap;
  std::vector<MDLFace*> m_around;
  int m_othersBefore;
  double m_volumeBefore = 0;
  int m_direction = 0;  // 1 when material must be added, -1 when taken, 0 when it can't be told
};
