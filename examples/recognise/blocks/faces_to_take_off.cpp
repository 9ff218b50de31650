#include <cmath>

#include "../print.h"

namespace {

std::string Line(const Faces& feature, const Faces& blends, const Numbering& number) {
  const std::string with = number(blends);  // a round that others had parted may have none
  return number(feature) + (with.empty() ? "" : " with=" + with);
}

/// Edges along a wall lie beside a slit in it.
bool IsRim(const MOD_COEDGE& edge, const MOD_FACE& wall) {
  constexpr double kAlong = 0.9;
  return SideOfAxis(wall) < 0 && std::abs(edge.mid_tangent() % ConeOf(wall)->axis) < kAlong;
}

/// Bevels a rim of one of its walls, and goes on nowhere else. What rounds a rim is among the hole's own faces.
bool BevelsRimOf(const Faces& hole, const MOD_FACE& blend) {
  const std::vector<MOD_COEDGE> border = OuterEdges(blend);
  const auto isSharp = [](const MOD_COEDGE& edge) { return edge.edge_mid_convexity() == mil_ed_convexity::convex; };
  return AllOf(border,
               [&](const MOD_COEDGE& edge) { return isSharp(edge) || hole.Contains(edge.owner_face_partner()); }) &&
         AnyOf(border, [&](const MOD_COEDGE& edge) {
           const MOD_FACE wall = edge.owner_face_partner();
           return isSharp(edge) && hole.Contains(wall) && IsRim(edge, wall);
         });
}

}  // namespace

std::string FacesToTakeOff(const Faces& boss, const Numbering& number, const Blends& blends, const Faces& hole) {
  return Line(boss, Without(blends.WithEdges(boss), boss).AddUniqueList(hole), number);
}

std::string FacesToFill(const Faces& hollow, const Numbering& number, const Blends& blends) {
  const Faces layers = BridgingLayersIn(hollow);
  Faces rim = layers, inside = hollow;
  blends.AddThoseBetween(inside, true);  // a bevel at the foot of a wall
  for (const FRFACE& blend : Without(blends.WithEdges(hollow), hollow))
    if (blends.IsConvex(blend) || inside.Contains(blend)) rim.Append(blend);
  return Line(Without(hollow, layers), rim, number);
}

std::string FacesOfHole(const Faces& hole, const Numbering& number, const Blends& blends) {
  Faces rim;
  for (const FRFACE& blend : Without(blends.WithEdges(hole), hole))
    if (blends.IsConvex(blend) && BevelsRimOf(hole, blend)) rim.Append(blend);
  return Line(hole, rim, number);
}
