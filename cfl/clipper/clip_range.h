#pragma once

#include <optional>

#include "fr/cfl/feature.h"

/// Where a blend is cut: across a stretch of one of its sides that has the other side opposite.
struct ClipRange {
  MOD_EDGE sides[2];  // the stretch lies on the first
  FRPosition start, middle, end;
  FRUnitVector startTangent, endTangent;
  FRBox surroundings;  // of the blend, over the range
  MOD_EDGE cliff;      // the side without a support face; null where both have one
};
/// None when the sides don't lie opposite each other.
std::optional<ClipRange> FindClipRange(const CflFeatureData& blend, const MOD_EDGE& preferred);
