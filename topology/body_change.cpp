/*
 * Finds the solid by which two states of a body differ. Both are cut out of the same enlarged box,
 * and the two remainders are then subtracted from each other in both directions: one result is the
 * change, the other must be almost nothing.
 */
#include "topology/body_change.h"

#include <cmath>

#include "modeler/bodies/volume_checks.h"
#include "topology/body_volume.h"

namespace {

/// Null when nothing is left, or nothing sound.
MOD_BODY Without(const MOD_BODY& body, const MOD_BODY& other) {
  MOD_BODY rest = body.copy(), tool = other.copy();
  const bool isSound = rest.subtract(tool) && rest.check();
  tool.delete_body();
  if (isSound) return rest;
  rest.delete_body();
  return {};
}

}  // namespace

MOD_BODY VolumeOfChange(const MOD_BODY& before, const MOD_BODY& after, FRBox room) {
  constexpr double kMargin = 0.0517;  // odd, so that the box has no plane in common with the part
  constexpr double kLittle = 0.05;
  room.expand(kMargin * (room.high() - room.low()).len());
  MOD_BODY box = mil_modeler->create_body_from_box(room, FRZAxis);
  MOD_BODY more = Without(box, before), less = Without(box, after);
  const double volume = BodyVolume(before), left = BodyVolume(after), change = std::abs(left - volume);
  // After a loss the remainder of the later body is the larger one. Swapping makes solid the main
  // change whether the body grew or shrank.
  if (left < volume) std::swap(more, less);
  MOD_BODY solid = Without(more, less), other = Without(less, more);
  const double aside = BodyVolume(other);
  // The net change is solid minus other, so solid should measure change + aside: with 3.1 gained
  // and 0.1 lost, change is 3 and 3.1 is expected. A change of 0 fails the first test.
  const bool isAll = aside < kLittle * change && IsWholeChange(solid, volume, volume + change + aside);
  for (MOD_BODY* body : {&box, &more, &less, &other}) body->delete_body();
  if (isAll) return solid;
  solid.delete_body();
  return {};
}
