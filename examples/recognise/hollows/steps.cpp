#include "steps.h"

#include <algorithm>

#include "../rooms.h"
#include "../shape_rules.h"

namespace {

using Faces = AFREntList<FRFACE>;

Faces FacesStandingOn(const MOD_FACE& floor) {
  Faces walls;
  for (const MOD_COEDGE& coedge : OuterEdges(floor))
    if (IsHollowCorner(coedge)) walls.AddUnique(coedge.owner_face_partner());
  return walls;
}

/// All other faces stand on it. In a plain ledge the wall passes for one as well.
bool IsFloorOf(const MOD_FACE& face, const Faces& step) {
  return face.is_planar() && Without(step, FacesStandingOn(face)).Count() < 2;
}

/// What a wall ends in above its floor.
Faces TopsOf(const MOD_FACE& wall, const MOD_FACE& floor) {
  constexpr double kSteepest = 0.5;  // cosine
  Faces tops;
  for (const MOD_COEDGE& coedge : OuterEdges(wall)) {
    const MOD_FACE top = coedge.owner_face_partner();
    if (coedge.edge_mid_convexity() == mil_ed_convexity::convex &&
        top.normal(coedge.mid_pos()) % floor.planar_normal() > kSteepest)
      tops.AddUnique(top);
  }
  return tops;
}

/// Those of a ledge, and those around the next corners, where it goes on: they have a top in common. A hollow one is
/// the seat of something else.
Faces WallsAlong(const MOD_FACE& floor, const Faces& step) {
  const Faces standing = FacesStandingOn(floor);
  Faces walls = Without(standing, Without(standing, step));
  for (int i = 0; i < walls.Count(); ++i) {
    const Faces tops = TopsOf(walls[i], floor);
    for (const MOD_FACE next : standing)
      if (!next.find_common_coedge(walls[i]).isNULL() && SideOfAxis(next) >= 0 &&
          Without(tops, TopsOf(next, floor)).Count() < tops.Count())
        walls.AddUnique(next);
  }
  return walls;
}

}  // namespace

Faces StepRoundCorners(const Shape& shape, const Neighbourhood& all, const Blends& blends) {
  Faces step = all.WithCorners(shape), plain, walls;  // rounds stand on nothing any more
  for (const FRFACE& face : step)
    if (!blends.Contain(face)) plain.Append(face);
  for (const FRFACE& floor : plain) {
    if (!IsFloorOf(floor, plain)) continue;
    for (const FRFACE& wall : WallsAlong(floor, plain))
      if (all.On(wall).empty()) walls.AddUnique(wall);
  }
  if (walls.Count() == 0) return step;
  blends.AddThoseBetween(step.AddUniqueList(walls), false);
  return step;
}
