#include "part.h"

#include <algorithm>
#include <cmath>

#include "print.h"
#include "rooms.h"

namespace {

/// Edges along a wall lie beside a slit in it.
bool IsRim(const MOD_COEDGE& edge, const MOD_FACE& wall) {
  constexpr double kAlong = 0.9;
  return SideOfAxis(wall) < 0 && std::abs(edge.mid_tangent() % ConeOf(wall)->axis) < kAlong;
}

/// Bevels a rim of one of its walls, and goes on nowhere else. What rounds a rim is among the hole's own faces.
bool BevelsRimOf(const Faces& hole, const MOD_FACE& blend) {
  const std::vector<MOD_COEDGE> border = OuterEdges(blend);
  const auto isSharp = IsSharpEdge;
  return AllOf(border,
               [&](const MOD_COEDGE& edge) { return isSharp(edge) || hole.Contains(edge.owner_face_partner()); }) &&
         AnyOf(border, [&](const MOD_COEDGE& edge) {
           const MOD_FACE wall = edge.owner_face_partner();
           return isSharp(edge) && hole.Contains(wall) && IsRim(edge, wall);
         });
}

/// Farther than all that the hollow has, the way that one of its faces looks or back.
bool RisesOutOf(const Faces& hollow, const MOD_FACE& face) {
  const std::vector<FRPosition> room = PointsAround(hollow), border = PointsAround(face);
  const auto reach = [](const std::vector<FRPosition>& points, const FRVector& way) {
    double farthest = -HUGE_VAL;
    for (const FRPosition& point : points) farthest = std::max(farthest, (point - FRPosition()) % way);
    return farthest;
  };
  return AnyOf(hollow, [&](const MOD_FACE& wall) {
    const FRVector way = wall.planar_normal();
    return reach(border, way) > reach(room, way) + FR_RESABS || reach(border, -way) > reach(room, -way) + FR_RESABS;
  });
}

/// It rises out of the hollow nowhere, and all that it stands on or leans against is the hollow's.
bool IsWalledIn(const MOD_FACE& face, const Faces& hollow) {
  int walls = 0;
  for (const MOD_COEDGE& coedge : OuterEdges(face)) {
    if (IsSharpEdge(coedge)) continue;
    if (!hollow.Contains(coedge.owner_face_partner())) return false;
    ++walls;
  }
  return walls > 1 && !RisesOutOf(hollow, face);
}

/// With what other cuts left between its walls, as where a notch runs out through the side of the part, or a bed is
/// sunk in its floor. A pocket has all its walls.
Faces WithFacesBetween(Faces hollow) {
  if (IsClosedAround(hollow)) return hollow;
  for (int i = 0; i < hollow.Count(); ++i)
    for (const MOD_COEDGE& coedge : OuterEdges(hollow[i])) {
      const MOD_FACE next = coedge.owner_face_partner();
      if (!hollow.Contains(next) && IsWalledIn(next, hollow)) hollow.Append(next);
    }
  return hollow;
}

}  // namespace

bool Part::Fill(const Faces& hollow) {
  return Remove(body, hollow, FRVolumeType::depression);
}

bool Part::TakeOff(const Faces& boss) {
  return Remove(body, boss, FRVolumeType::protrusion);
}

Picked Part::FacesToTakeOff(const Faces& boss, const Faces& hole) const {
  return {number(boss), number(Without(blends.WithEdges(boss), boss).AddUniqueList(hole))};
}

Picked Part::FacesToFill(const Faces& hollow) const {
  const Faces layers = BridgingLayersIn(hollow);
  Faces inside = WithFacesBetween(hollow);
  blends.AddThoseBetween(inside, true);
  Faces with = Without(inside, hollow).AddUniqueList(layers);
  for (const FRFACE& blend : Without(blends.WithEdges(inside), inside))
    if (blends.IsConvex(blend)) with.Append(blend);
  return {number(Without(hollow, layers)), number(with)};
}

Picked Part::FacesOfHole(const Faces& hole) const {
  const Faces rim = Those(Without(blends.WithEdges(hole), hole),
                          [&](const MOD_FACE& blend) { return blends.IsConvex(blend) && BevelsRimOf(hole, blend); });
  return {number(hole), number(rim)};
}

void Part::Print(const std::string& kind, const Picked& picked, const std::string& sizes) const {
  lines.Add({kind, picked, sizes});
}

void Part::Print(const std::string& kind, const Faces& faces, const std::string& sizes) const {
  Print(kind, Picked{number(faces), {}}, sizes);
}

void Part::Print(const std::vector<Feature>& features) const {
  for (const Feature& feature : features) lines.Add(feature);
}
