#include <algorithm>
#include <cmath>
#include <vector>

#include "../print.h"

// What stiffens the corner between two faces is a rib, even if it is too thick or too low for a wall: its back leads
// from one of them to the other.

namespace {

/// What it stands or leans on, and the normal there.
struct Ground {
  MOD_FACE face;
  FRUnitVector up;
};

std::vector<Ground> GroundsOf(const Faces& block) {
  std::vector<Ground> grounds;
  for (const MOD_FACE face : block)
    for (const MOD_COEDGE& edge : EdgesOf(face))
      if (IsHollowCorner(edge) && !block.Contains(edge.owner_face_partner()))
        grounds.push_back({edge.owner_face_partner(), edge.partner().mid_norm()});
  return grounds;
}

/// Looks away from both of two grounds that are about square to each other: those of a block in a bore are one.
bool LeadsAcross(const FRUnitVector& back, const std::vector<Ground>& grounds) {
  constexpr double kSquare = 0.5, kAslant = 0.2;
  return std::any_of(grounds.begin(), grounds.end(), [&](const Ground& a) {
    return std::any_of(grounds.begin(), grounds.end(), [&](const Ground& b) {
      return std::abs(a.up % b.up) < kSquare && back % a.up > kAslant && back % b.up > kAslant &&
             !a.face.geometry_is_same(b.face);
    });
  });
}

}  // namespace

double ThicknessOfGusset(const Faces& block) {
  constexpr double kOpposite = -0.95, kAlong = 0.5;
  const std::vector<Ground> grounds = GroundsOf(block);
  const auto runsAlong = [&](const MOD_FACE& side) {
    return side.is_planar() && std::all_of(grounds.begin(), grounds.end(), [&](const Ground& ground) {
             return std::abs(side.planar_normal() % ground.up) < kAlong;
           });
  };
  double back = 0, others = 0, thickness = 0;
  for (const MOD_FACE face : block) {
    if (!runsAlong(face)) {
      (LeadsAcross(face.normal(face.get_point_on_face()), grounds) ? back : others) += face.area(1e-3);
      continue;
    }
    for (const MOD_FACE other : block)
      if (runsAlong(other) && face.planar_normal() % other.planar_normal() < kOpposite)
        thickness = std::max(thickness, (face.get_point_on_face() - other.get_point_on_face()) % face.planar_normal());
  }
  return back > others && back > thickness * thickness ? thickness : 0;
}
