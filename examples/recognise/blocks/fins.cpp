#include <algorithm>
#include <cmath>
#include <vector>

#include "../print.h"
#include "../rooms.h"

// The fins of something that was cut off a long bar stand between slots, and end where the bar does.

namespace {

struct Fin {
  Faces faces;
  MOD_FACE sides[2];
  double thickness = 0;
  bool isLast = false;  // of a row: it has the side of the part behind it
};

constexpr double kAlong = 0.9;  // of the length of a fin

/// A side of the part in which the ground ends too.
bool IsEndOf(const MOD_FACE& ground, const MOD_FACE& face) {
  const MOD_COEDGE edge = ground.find_common_coedge(face);
  return !edge.isNULL() && IsSharpEdge(edge);
}

/// Over the ground that a side stands on, if both end in the same two faces; 0 if it is no side of a slot.
double HeightInSlot(const MOD_FACE& side, double length) {
  for (const MOD_COEDGE& foot : OuterEdges(side)) {
    const MOD_FACE ground = foot.owner_face_partner();
    const Faces ends = FacesBeyond(OuterEdges(side), [&](const MOD_COEDGE& edge) {
      return IsSharpEdge(edge) && IsEndOf(ground, edge.owner_face_partner());
    });
    if (IsHollowCorner(foot) && ends.Count() == 2 && foot.edge().length() > kAlong * length)
      return side.area(1e-3) / foot.edge().length();
  }
  return 0;
}

/// Below a narrow top, which may be round, between the flat sides along this. Without faces for others.
Fin FinUnder(const MOD_FACE& top) {
  constexpr double kHigh = 2.5, kLong = 3.6, kAlmostOpposite = -0.95;
  const double length = LengthOf(top);
  const Faces sides = FacesBeyond(OuterEdges(top), [&](const MOD_COEDGE& edge) {
    return !IsHollowCorner(edge) && IsFlat(edge.owner_face_partner()) && edge.edge().length() > kAlong * length;
  });
  if (sides.Count() != 2) return {};
  MOD_FACE side = sides[0], back = sides[1];
  if (HeightInSlot(side, length) < HeightInSlot(back, length)) std::swap(side, back);
  const double thickness = ExtentOf(PointsAround(top), side.planar_normal());
  const bool isThin = HeightInSlot(side, length) > kHigh * thickness && length > kLong * thickness;
  if (!isThin || side.planar_normal() % back.planar_normal() > kAlmostOpposite) return {};
  const bool isLast = HeightInSlot(back, length) < kHigh * thickness;
  Fin fin{Faces().Append(side).Append(top), {side, back}, thickness, isLast};
  const double alike = back.area(1e-3) / side.area(1e-3);
  if (!isLast || (alike > 0.5 && alike < 2)) fin.faces.Append(back);
  return fin;
}

/// About as thick, and the sides of both look at each other.
bool IsNext(const Fin& fin, const Fin& last) {
  constexpr double kThickest = 3.05;  // no round ratio, as parts have
  return !fin.isLast && last.thickness < kThickest * fin.thickness &&
         AnyOf(fin.sides, [&](const MOD_FACE& side) { return StandFaceToFace(last.sides[0], side); });
}

}  // namespace

void PrintFins(const Part& part) {
  constexpr double kLargest = 0.1;  // of the part: more is what two slots left of it
  const double volume = VolumeOf(part.body);
  std::vector<Fin> fins;
  for (const MOD_FACE& top : FacesOn(part.body)) {
    const Fin fin = FinUnder(top);
    if (fin.faces.Count() > 0 && fin.thickness * fin.sides[0].area(1e-3) < kLargest * volume) fins.push_back(fin);
  }
  for (const Fin& fin : fins) {
    if (fin.isLast && NoneOf(fins, [&](const Fin& next) { return IsNext(next, fin); })) continue;
    part.Print("rib", part.FacesToTakeOff(fin.faces), Word("width", fin.thickness) + HeightOf(fin.faces));
  }
}
