#include <algorithm>
#include <iostream>

#include "../print.h"
#include "../rooms.h"

// Flats at the end of a pin or shaft, for a knob or a spanner.

namespace {

using Faces = AFREntList<FRFACE>;

/// It ends in the same round wall on two sides.
bool CutsRound(const MOD_FACE& flat) {
  const std::vector<MOD_COEDGE> border = OuterEdges(flat);
  return std::any_of(border.begin(), border.end(), [&](const MOD_COEDGE& a) {
    const MOD_FACE wall = a.owner_face_partner();
    return !IsHollowCorner(a) && SideOfAxis(wall) > 0 &&
           std::any_of(border.begin(), border.end(), [&](const MOD_COEDGE& b) {
             const MOD_FACE other = b.owner_face_partner();
             return !IsHollowCorner(b) && SideOfAxis(other) > 0 && a.mid_tangent() % b.mid_tangent() < -0.99 &&
                    other.geometry_is_same(wall);
           });
  });
}

/// What the cut left standing below the flat.
Faces LedgesAt(const MOD_FACE& flat) {
  Faces ledges;
  for (const MOD_COEDGE& edge : OuterEdges(flat)) {
    const MOD_FACE ledge = edge.owner_face_partner();
    if (IsHollowCorner(edge) && ledge.is_planar()) ledges.AddUnique(ledge);
  }
  return ledges;
}

/// From the flat to where the round wall was.
double DepthOf(const MOD_FACE& flat, const Faces& ledges) {
  double depth = 0;
  for (const MOD_FACE ledge : ledges)
    for (const MOD_COEDGE& edge : OuterEdges(ledge))
      depth = std::max(depth, (edge.mid_pos() - flat.get_point_on_face()) % flat.planar_normal());
  return depth;
}

}  // namespace

void PrintFlats(const Faces& boss, const Numbering& number) {
  for (const MOD_FACE flat : boss) {
    if (!flat.is_planar() || !CutsRound(flat)) continue;
    Faces step = LedgesAt(flat);
    if (step.Count() == 0) continue;
    const double depth = DepthOf(flat, step);
    step.Append(flat);
    std::cout << "step faces=" << number(step) << " depth=" << depth << " axis=" << Text(flat.planar_normal())
              << std::endl;
  }
}
