#pragma once

#include <vector>

#include "fr/modeler.h"

/// What a person would see at once in a part from which a feature was removed, though its faces close. Hosts want a
/// refusal then. Recognisers take features off one by one, and what one leaves behind may go with the next.
class SoundOutcome {
 public:
  explicit SoundOutcome(const MODENT_LIST& faces);
  /// A hollow was filled, not cut off with what is around it, no bore is left in the air, and no corner reaches far
  /// beyond its round.
  bool Holds() const;

 private:
  struct Bore {
    MOD_FACE wall;
    FRPosition point, behind;  // on it and in the material around it
  };
  void FindBores(const std::vector<MDLFace*>& bump);
  bool IsInTheAir(const Bore& bore) const;
  bool LeavesSpike() const;

  MOD_BODY m_body;
  std::vector<FRPosition> m_hollow;  // points of its walls
  std::vector<Bore> m_bores;
  double m_volume = 0;  // before
  double m_rounds = 0;  // area times radius, 0 when not all faces are rounds
};
