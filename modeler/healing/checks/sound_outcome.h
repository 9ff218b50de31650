#pragma once

#include <optional>

#include "modeler/healing/requests/face_groups.h"

/// What a person would see at once in a part from which a feature was removed, though its faces close.
class SoundOutcome {
 public:
  explicit SoundOutcome(const FaceGroup& faces);
  /// A hollow was filled, not cut off with what is around it, and no corner reaches far beyond its round: the faces
  /// beside the rounded end of a thin wall are nearly parallel, and meet far outside the part.
  /// Asked while the removal's undo mark is the last one.
  bool Holds() const;

 private:
  const MOD_BODY m_body;
  const double m_rounds;                    // area times radius, 0 when not all faces are rounds
  const std::optional<double> m_leastGain;  // of a hollow
};
