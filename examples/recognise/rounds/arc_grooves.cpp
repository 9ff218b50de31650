#include <cmath>
#include <iostream>
#include <vector>

#include "../print.h"

// A groove that runs around part of a bore or a shaft, as a saw or a ring leaves it in the saddle of a clamp. It parts
// the round wall into pieces, of which each would be seen as a feature of its own.

namespace {

/// The round wall that goes on beyond a flat side of the groove; null if that leads elsewhere.
MOD_FACE WallBeyond(const MOD_FACE& side, const MOD_FACE& bottom) {
  const Cone cone = *ConeOf(bottom);
  for (const MOD_COEDGE& rim : OuterEdges(side)) {
    const MOD_FACE wall = rim.owner_face_partner();
    if (IsHollowCorner(rim) || SideOfAxis(wall) != SideOfAxis(bottom)) continue;
    const Cone other = *ConeOf(wall);
    const bool isSunk = (cone.radius - other.radius) * SideOfAxis(bottom) < -FR_KERN_RESABS;
    const bool isAround =
        std::abs(other.axis % cone.axis) > 0.999 && ((other.root - cone.root) * cone.axis).len() < FR_KERN_RESABS;
    if (isSunk && isAround) return wall;
  }
  return {};
}

struct ArcGroove {
  Faces faces;
  double width = 0;
};

/// Empty for what is no narrow one between two pieces of one wall: a wide one is a seat.
ArcGroove GrooveOver(const MOD_FACE& bottom) {
  constexpr double kWidest = 0.5, kLongest = 1.2 * FR_PI;  // radii
  std::vector<MOD_FACE> sides;
  for (const MOD_COEDGE& edge : OuterEdges(bottom)) {
    const MOD_FACE side = edge.owner_face_partner();
    const bool isAcross = side.is_planar() && std::abs(side.planar_normal() % ConeOf(bottom)->axis) > 0.999;
    if (!IsHollowCorner(edge) || !isAcross) continue;
    if (edge.edge().length() > kLongest * ConeOf(bottom)->radius) return {};  // a ring
    sides.push_back(side);
  }
  if (sides.size() != 2) return {};
  const MOD_FACE wall = WallBeyond(sides[0], bottom), other = WallBeyond(sides[1], bottom);
  if (wall.isNULL() || other.isNULL() || wall == other || !wall.geometry_is_same(other)) return {};
  const double width = (sides[1].get_point_on_face() - sides[0].get_point_on_face()) % sides[0].planar_normal();
  if (width < FR_KERN_RESABS || width > kWidest * ConeOf(bottom)->radius) return {};
  ArcGroove groove{{}, width};
  for (const MOD_FACE& face : {sides[0], bottom, sides[1]}) groove.faces.Append(face);
  return groove;
}

}  // namespace

void PrintArcGrooves(const FRBODY& body, Numbering& number) {
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  for (const MOD_FACE bottom : all) {
    if (!bottom.is_live() || SideOfAxis(bottom) == 0) continue;
    const ArcGroove groove = GrooveOver(bottom);
    if (groove.faces.Count() == 0) continue;
    const std::string faces = number(groove.faces);
    if (!Remove(body, groove.faces, FRVolumeType::depression)) continue;
    std::cout << "slot faces=" << faces << " width=" << groove.width << std::endl;
  }
  number.FollowMerges(body);
}
