#include <algorithm>
#include <cmath>

#include "../print.h"

// A bore for a shaft with a flat, or with two. Its hub goes before hollows are looked for, and would leave only the
// piece of it in the part below, so it is printed and filled before.

namespace {

bool IsAlong(const MOD_COEDGE& edge, const FRUnitVector& axis) {
  const FRVector way = edge.end_pos() - edge.start_pos();
  return way.len() > FR_KERN_RESABS && AreParallel(normalise(way), axis);
}

/// The wall and all that it meets in corners along its axis; empty unless these are pieces of it and flats inside its
/// circle, all around.
Faces WallsAround(const MOD_FACE& wall) {
  const Cone bore = *ConeOf(wall);
  const auto isOwn = [&](const MOD_FACE& face) -> bool {
    if (!face.is_planar()) return face.geometry_is_same(wall);
    const double distance = (bore.root - face.get_point_on_face()) % face.planar_normal();
    return std::abs(face.planar_normal() % bore.axis) < 0.001 && distance > 0 && distance < bore.radius;
  };
  Faces walls;
  walls.Append(wall);
  for (int i = 0; i < walls.Count(); ++i) {
    int corners = 0;
    for (const MOD_COEDGE& edge : OuterEdges(walls[i])) {
      if (!IsAlong(edge, bore.axis)) continue;
      if (!IsHollowCorner(edge) || !isOwn(edge.owner_face_partner())) return {};
      walls.AddUnique(edge.owner_face_partner());
      ++corners;
    }
    if (corners != 2) return {};
  }
  return walls;
}

/// What all of its walls stand on; null where it goes through.
MOD_FACE FloorOf(const Faces& walls, const FRUnitVector& axis) {
  for (const MOD_COEDGE& edge : OuterEdges(walls[0])) {
    const MOD_FACE floor = edge.owner_face_partner();
    if (IsHollowCorner(edge) && LiesAcross(axis, floor)) return floor;
  }
  return {};
}

double LengthAlong(const FRUnitVector& axis, const Faces& walls) {
  double low = 1e99, high = -1e99;
  for (const MOD_FACE wall : walls)
    for (const FRPosition& point : PointsAround(wall)) {
      low = std::min(low, (point - FRPosition()) % axis);
      high = std::max(high, (point - FRPosition()) % axis);
    }
  return high - low;
}

}  // namespace

void PrintFlatBores(Part& part) {
  for (const MOD_FACE& wall : FacesOn(part.body)) {
    if (!wall.is_live() || SideOfAxis(wall) >= 0) continue;
    Faces bore = WallsAround(wall);
    if (bore.Count() < 2) continue;
    const Cone round = *ConeOf(wall);
    const MOD_FACE floor = FloorOf(bore, round.axis);
    const FRUnitVector axis = floor.isNULL() ? round.axis : floor.planar_normal();
    const double depth = LengthAlong(axis, bore);
    if (!floor.isNULL()) bore.Append(floor);
    const Picked faces = part.FacesToFill(bore);
    if (part.Fill(bore)) part.Print("hole", faces, Word("diameters", 2 * round.radius) + DepthAlong(axis, depth));
  }
}
