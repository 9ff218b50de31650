#pragma once

#include "../blends/blends.h"
#include "../faces.h"
#include "round_rows.h"

// What a person takes for a boss among the round walls that look outwards.

/// What stands on the part. Behind a bend a wire goes on, whose foot is mostly a boss already. Turned parts have an
/// outline that is none, but the steps on either side of its widest piece stand on that.
struct RoundBosses {
  RoundBosses(const std::vector<Chains>& rows, const Blends& blends);

  std::vector<Chains> standing, behindBends;
  AFRList<FRHoleFeature*> steps;
};

/// Whether the walls end in a corner with something else, a good part of the way round. Those of a turned part's
/// outline don't, nor those of a wire's end behind a bend.
bool HaveFoot(const Faces& walls, const Faces& boss, double diameter, const Blends& blends);
