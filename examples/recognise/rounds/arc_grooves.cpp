#include <cmath>
#include <vector>

#include "../print.h"

// A groove that runs around part of a bore or a shaft is a slot, as a ring leaves it in the saddle of a clamp. On a
// shaft it parts the round wall into pieces, which belong together. A hole saw leaves one in a flat face.

namespace {

/// The round wall that goes on beyond a flat side of the groove; null if that leads elsewhere.
MOD_FACE WallBeyond(const MOD_FACE& side, const MOD_FACE& bottom) {
  const Cone cone = *ConeOf(bottom);
  for (const MOD_COEDGE& rim : OuterEdges(side)) {
    const MOD_FACE wall = rim.owner_face_partner();
    if (IsHollowCorner(rim) || SideOfAxis(wall) != SideOfAxis(bottom)) continue;
    const Cone other = *ConeOf(wall);
    const bool isSunk = (cone.radius - other.radius) * SideOfAxis(bottom) < -FR_KERN_RESABS;
    if (isSunk && AreAroundOneAxis(cone, other)) return wall;
  }
  return {};
}

/// Where a bottom runs out before it comes up to the outside, flat ground leads on to there: it stands on nothing else.
Faces WithFlatEnds(const Faces& groove, const MOD_FACE& bottom) {
  Faces whole = groove;
  for (const MOD_COEDGE& edge : OuterEdges(bottom)) {
    const MOD_FACE end = edge.owner_face_partner();
    const std::vector<MOD_COEDGE> border = EdgesOf(end);
    if (IsHollowCorner(edge) && AllOf(border, [&](const MOD_COEDGE& rim) {
          return !IsHollowCorner(rim) || groove.Contains(rim.owner_face_partner());
        }))
      whole.AddUnique(end);
  }
  return whole;
}

struct ArcGroove {
  Faces faces;
  double width = 0;
};

/// Empty for what doesn't lie between two pieces of one wall. A wide one in a bore is a seat.
ArcGroove GrooveOver(const MOD_FACE& bottom) {
  constexpr double kWidest = 0.5, kLongest = 1.2 * FR_PI;  // radii
  constexpr double kRib = 0.25;                            // of the groove's width
  std::vector<MOD_FACE> sides;
  for (const MOD_COEDGE& edge : OuterEdges(bottom)) {
    const MOD_FACE side = edge.owner_face_partner();
    const bool isAcross = LiesAcross(ConeOf(bottom)->axis, side);
    if (!IsHollowCorner(edge) || !isAcross) continue;
    if (edge.edge().length() > kLongest * ConeOf(bottom)->radius) return {};  // a ring
    sides.push_back(side);
  }
  if (sides.size() != 2) return {};
  const MOD_FACE wall = WallBeyond(sides[0], bottom), other = WallBeyond(sides[1], bottom);
  if (wall.isNULL() || other.isNULL() || wall == other || !wall.geometry_is_same(other)) return {};
  const double width = (sides[1].get_point_on_face() - sides[0].get_point_on_face()) % sides[0].planar_normal();
  const bool isSeat = SideOfAxis(bottom) < 0 && width > kWidest * ConeOf(bottom)->radius;
  const auto isRib = [&](const MOD_FACE& beside) {
    return ExtentOf(PointsAround(beside), ConeOf(bottom)->axis) < kRib * width;
  };
  const bool isBetweenRibs = SideOfAxis(bottom) > 0 && isRib(wall) && isRib(other);
  if (width < FR_KERN_RESABS || isSeat || isBetweenRibs) return {};
  ArcGroove groove{{}, width};
  for (const MOD_FACE& face : {sides[0], bottom, sides[1]}) groove.faces.Append(face);
  groove.faces = WithFlatEnds(groove.faces, bottom);
  return groove;
}

/// In a flat face, with one wall that looks at the axis and one around which it runs; open at an end at least.
ArcGroove GrooveAround(const MOD_FACE& floor) {
  constexpr double kWidest = 0.5;  // radii
  MOD_FACE inner, outer;
  bool isOpen = false;
  for (const MOD_COEDGE& edge : EdgesOf(floor)) {
    const MOD_FACE wall = edge.owner_face_partner();
    isOpen = isOpen || !IsHollowCorner(edge);
    if (!IsHollowCorner(edge) || SideOfAxis(wall) == 0) continue;
    MOD_FACE& side = SideOfAxis(wall) > 0 ? inner : outer;
    if (!side.isNULL() && side != wall) return {};
    side = wall;
  }
  if (!isOpen || inner.isNULL() || outer.isNULL()) return {};
  const Cone small = *ConeOf(inner), large = *ConeOf(outer);
  const double width = large.radius - small.radius;
  const bool isAround = AreAroundOneAxis(small, large) && LiesAcross(large.axis, floor);
  if (!isAround || width < FR_KERN_RESABS || width > kWidest * large.radius) return {};
  ArcGroove groove{{}, width};
  for (const MOD_FACE& face : {inner, floor, outer}) groove.faces.Append(face);
  return groove;
}

}  // namespace

void PrintArcGrooves(Part& part) {
  for (const MOD_FACE& bottom : FacesOn(part.body)) {
    if (!bottom.is_live() || !(bottom.is_planar() || SideOfAxis(bottom) != 0)) continue;
    const ArcGroove groove = bottom.is_planar() ? GrooveAround(bottom) : GrooveOver(bottom);
    if (groove.faces.Count() == 0) continue;
    if (SideOfAxis(bottom) < 0)
      part.known.AddUniqueList(groove.faces);
    else if (!part.Fill(groove.faces))
      continue;
    part.Print("slot", groove.faces, Word("width", groove.width));
  }
  part.FollowMerges();
}
