#include <algorithm>

#include "../print.h"
#include "../rooms.h"

// Flats at the end of a pin or shaft, for a knob or a spanner, and corners cut out of it.

namespace {

/// Two walls of a slot look at each other, the sides of a square end away from each other.
bool HasOppositeWalls(const Faces& cut) {
  return AnyPair(cut,
                 [&](const MOD_FACE& a, const MOD_FACE& b) { return a.planar_normal() % b.planar_normal() < -0.9; });
}

/// From the largest wall to where the round one was.
double DepthOf(const Faces& step, const MOD_FACE& flat) {
  double depth = 0;
  for (const MOD_COEDGE& edge : OuterEdges(step))
    depth = std::max(depth, (edge.mid_pos() - flat.get_point_on_face()) % flat.planar_normal());
  return depth;
}

/// It is of the boss, or beyond it lies nothing else.
bool LiesWithin(const Faces& step, const Faces& boss) {
  if (Without(step, boss).Count() == 0) return true;
  return AllOf(step, [&](const MOD_FACE& face) {
    return AllOf(OuterEdges(face), [&](const MOD_COEDGE& edge) {
      return step.Contains(edge.owner_face_partner()) || boss.Contains(edge.owner_face_partner());
    });
  });
}

}  // namespace

std::vector<Feature> FlatsIn(const Faces& boss, const Numbering& number) {
  const auto isRound = [](const MOD_FACE& face) { return !face.is_planar(); };
  std::vector<Feature> flats;
  Faces known;
  for (const MOD_FACE face : boss) {
    if (isRound(face) || known.Contains(face)) continue;
    const Faces step = HollowUpTo(isRound, face);
    known.AddUniqueList(step);
    if (step.Count() < 2 || !LiesWithin(step, boss) || HasOppositeWalls(step)) continue;
    const MOD_FACE flat = LargestFace(step);
    flats.push_back({"step", {number(step), {}}, DepthAlong(flat.planar_normal(), DepthOf(step, flat))});
  }
  return flats;
}
