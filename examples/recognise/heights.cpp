#include <algorithm>
#include <cmath>
#include <vector>

#include "print.h"

namespace {

struct Ground {
  std::vector<FRPosition> points;
  std::vector<FRVector> normals;  // at the points
  FRVector mean;                  // shorter the more it turns
};

Ground GroundOf(const Faces& boss) {
  Ground ground;
  double foot = 0;
  for (const MOD_COEDGE& edge : OuterEdges(boss)) {
    const MOD_FACE below = edge.owner_face_partner();
    if (!IsHollowCorner(edge) || boss.Contains(below)) continue;
    const double length = edge.edge().length();
    for (const FRPosition& point : {edge.start_pos(), edge.mid_pos(), edge.end_pos()}) {
      ground.points.push_back(point);
      ground.normals.push_back(below.normal(point));
      ground.mean = ground.mean + ground.normals.back() * (length / 3);
    }
    foot += length;
  }
  if (foot > 0) ground.mean = ground.mean / foot;
  return ground;
}

/// The way that leads most nearly there or back, if any does, and between several that do so alike: the part may lie
/// mirrored.
FRVector Nearest(const std::vector<FRVector>& ways, const FRUnitVector& to) {
  constexpr double kAway = 0.95;
  FRVector nearest;
  double most = kAway;
  for (const FRVector& way : ways) {
    const double along = std::abs(way % to);
    if (along < most - FR_RESABS) continue;
    if (along > most + FR_RESABS) nearest = FRVector();
    most = std::max(most, along);
    nearest = nearest + (way % to > 0 ? way : -way);
  }
  return nearest;
}

/// Away from flat ground. Where this is bent, the edges along the largest sides tell, and between walls the floor;
/// null if none of them looks away from all of the ground.
FRVector WayOut(const Faces& boss, const Ground& ground) {
  constexpr double kFlat = 0.999, kLeast = 0.2;
  if (ground.mean.len() > kFlat) return ground.mean;
  if (ground.mean.len() < kLeast) return {};
  std::vector<FRVector> edges;
  const double largest = LargestFace(boss).area(1e-3);
  for (const MOD_FACE side : boss) {
    if (!side.is_planar() || side.area(1e-3) < largest * (1 - FR_RESABS)) continue;
    for (const MOD_FACE other : boss)
      if (other.is_planar()) edges.push_back(side.planar_normal() * other.planar_normal());
  }
  const FRUnitVector up = normalise(ground.mean);
  const FRVector along = Nearest(edges, up);
  return along.len() > 0 ? along : Nearest(ground.normals, up);
}

}  // namespace

Faces WallsOf(const Faces& boss) {
  constexpr double kTop = 0.5;
  const FRVector up = WayOut(boss, GroundOf(boss));
  Faces walls;
  if (up.len() < FR_RESABS) return walls;
  for (const MOD_FACE face : boss)
    if (face.normal(face.get_point_on_face()) % up < kTop) walls.Append(face);
  return walls;
}

std::string HeightOf(const Faces& boss) {
  const Ground ground = GroundOf(boss);
  const FRVector up = WayOut(boss, ground);
  if (up.len() < FR_RESABS) return {};
  const auto isLower = [&](const FRPosition& a, const FRPosition& b) { return (b - a) % up > 0; };
  const FRPosition foot = *std::min_element(ground.points.begin(), ground.points.end(), isLower);
  FRPosition top = foot;
  for (const MOD_COEDGE& edge : OuterEdges(boss)) top = std::max({top, edge.start_pos(), edge.mid_pos()}, isLower);
  return DepthAlong(normalise(up), (top - foot) % normalise(up));
}
