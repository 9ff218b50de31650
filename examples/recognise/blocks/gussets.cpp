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
  for (const MOD_COEDGE& edge : EdgesOf(block))
    if (IsHollowCorner(edge) && !block.Contains(edge.owner_face_partner()))
      grounds.push_back({edge.owner_face_partner(), edge.partner().mid_norm()});
  return grounds;
}

/// Looks away from both of two grounds that are about square to each other: those of a block in a bore are one.
bool LeadsAcross(const FRUnitVector& back, const std::vector<Ground>& grounds) {
  constexpr double kSquare = 0.5, kAslant = 0.2;
  return AnyPair(grounds, [&](const Ground& a, const Ground& b) {
    return std::abs(a.up % b.up) < kSquare && back % a.up > kAslant && back % b.up > kAslant &&
           !a.face.geometry_is_same(b.face);
  });
}

bool StandsInCorner(const MOD_FACE& side) {
  constexpr double kSquare = 0.5;
  Faces alone;
  alone.Append(side);
  const std::vector<Ground> grounds = GroundsOf(alone);
  return AnyOf(grounds, [&](const Ground& a) {
    return a.face.is_planar() &&
           AnyOf(grounds, [&](const Ground& b) { return b.face.is_planar() && std::abs(a.up % b.up) < kSquare; });
  });
}

/// What ends at the side, between the faces that this stands on, and its other side if that stands in the corner too.
Faces BlockBeside(const MOD_FACE& side) {
  Faces block;
  block.Append(side);
  for (const MOD_COEDGE& edge : OuterEdges(side))
    if (!IsHollowCorner(edge)) block.AddUnique(edge.owner_face_partner());
  return block.AddUniqueList(FacesBeyond(OuterEdges(block), [&](const MOD_COEDGE& edge) {
    const MOD_FACE other = edge.owner_face_partner();
    return !IsHollowCorner(edge) && LooksTo(-side.planar_normal(), other) && StandsInCorner(other);
  }));
}

/// What is larger than its corner is rather the part. Low things may lean on it too, such as the lip of a shelf.
bool IsSmall(const Faces& block) {
  constexpr double kSquare = 0.5;
  const double largest = LargestFace(block).area(1e-3);
  return AnyPair(GroundsOf(block), [&](const Ground& a, const Ground& b) {
    return std::abs(a.up % b.up) < kSquare && std::min(a.face.area(1e-3), b.face.area(1e-3)) > largest;
  });
}

/// One of them may be flush with the part on its other side.
double ThicknessBetween(const Faces& sides) {
  constexpr double kOpposite = -0.95;
  double thickness = 0;
  for (const MOD_FACE side : sides) {
    if (thickness == 0) thickness = ThicknessBehind(side);
    for (const MOD_FACE other : sides)
      if (side.planar_normal() % other.planar_normal() < kOpposite)
        thickness = std::max(thickness, (side.get_point_on_face() - other.get_point_on_face()) % side.planar_normal());
  }
  return thickness;
}

}  // namespace

double ThicknessOfGusset(const Faces& block) {
  constexpr double kAlong = 0.7;  // one of the grounds may slope
  const std::vector<Ground> grounds = GroundsOf(block);
  const auto runsAlong = [&](const MOD_FACE& side) {
    return side.is_planar() &&
           AllOf(grounds, [&](const Ground& ground) { return std::abs(side.planar_normal() % ground.up) < kAlong; });
  };
  Faces sides;
  double back = 0, others = 0;
  for (const MOD_FACE face : block) {
    if (LeadsAcross(face.normal(face.get_point_on_face()), grounds))
      back += face.area(1e-3);
    else if (runsAlong(face))
      sides.Append(face);
    else
      others += face.area(1e-3);
  }
  const double thickness = ThicknessBetween(sides);
  return back > others && back > thickness * thickness ? thickness : 0;
}

void PrintFlushGussets(Part& part) {
  for (const MOD_FACE& side : FacesOn(part.body)) {
    if (!side.is_live() || !side.is_planar() || part.known.Contains(side) || !StandsInCorner(side)) continue;
    const Faces block = BlockBeside(side);
    const double thickness = ThicknessOfGusset(block);
    if (thickness == 0 || !IsSmall(block)) continue;
    part.Print("rib", part.FacesToTakeOff(part.blends.WithCorners(block, WallsOf(block))), Word("width", thickness));
    part.known.AddUniqueList(block);
    part.TakeOff(block);
  }
}
