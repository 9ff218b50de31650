#pragma once

#include "round_rows.h"

// What a person takes for a boss among the round walls that look outwards.

/// What stands on the part. Behind a bend a wire goes on, whose foot is mostly a boss already. Turned parts have an
/// outline that is none, but the steps on either side of its widest piece stand on that.
struct RoundBosses {
  explicit RoundBosses(const std::vector<Chains>& rows);

  std::vector<Chains> standing, behindBends;
  AFRList<FRHoleFeature*> steps;
};
