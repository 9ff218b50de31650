#pragma once

#include "modeler/healing/cells/gap_surroundings.h"

/// The faces around a gap that nobody asked to go. A filling that reaches too far buries some of them.
class OtherFaces {
 public:
  explicit OtherFaces(const GapSurroundings& gap);
  /// Of those that are gone. One that has joined another on its surface is still there.
  double LostArea() const;

 private:
  const MOD_BODY m_body;
  std::vector<FaceGroup> m_others;  // each a face, or the pieces in which a file has it
  std::vector<FRPosition> m_points;
  std::vector<double> m_areas;
};
