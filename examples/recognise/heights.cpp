#include <algorithm>
#include <cmath>
#include <sstream>
#include <vector>

#include "print.h"
#include "rooms.h"
#include "shape_rules.h"

namespace {

struct Ground {
  std::vector<FRPosition> points;
  std::vector<FRVector> normals;  // at the points
  FRVector mean;                  // shorter the more it turns
};

Ground GroundOf(const AFREntList<FRFACE>& boss) {
  Ground ground;
  double foot = 0;
  for (const MOD_FACE side : boss)
    for (const MOD_COEDGE& edge : OuterEdges(side)) {
      const MOD_FACE below = edge.owner_face_partner();
      if (!IsHollowCorner(edge) || boss.Contains(below)) continue;
      const double length = edge.edge().length();
      for (const FRPosition& point : {edge.start_pos(), edge.mid_pos()}) {
        ground.points.push_back(point);
        ground.normals.push_back(below.normal(point));
        ground.mean = ground.mean + ground.normals.back() * (length / 2);
      }
      foot += length;
    }
  if (foot > 0) ground.mean = ground.mean / foot;
  return ground;
}

/// Away from flat ground. Where this is bent, the edges along the largest side tell, and between walls the floor; null
/// if none of them looks away from all of the ground.
FRVector WayOut(const AFREntList<FRFACE>& boss, const Ground& ground) {
  constexpr double kFlat = 0.999, kLeast = 0.2, kAway = 0.95;
  if (ground.mean.len() > kFlat) return ground.mean;
  if (ground.mean.len() < kLeast) return {};
  std::vector<FRVector> ways;
  const MOD_FACE largest = LargestFace(boss);
  for (const MOD_FACE side : boss)
    if (largest.is_planar() && side.is_planar()) ways.push_back(largest.planar_normal() * side.planar_normal());
  ways.insert(ways.end(), ground.normals.begin(), ground.normals.end());
  const FRUnitVector up = normalise(ground.mean);
  const auto way =
      std::find_if(ways.begin(), ways.end(), [&](const FRVector& along) { return std::abs(along % up) > kAway; });
  return way == ways.end() ? FRVector() : *way % up > 0 ? *way : -*way;
}

}  // namespace

std::string HeightOf(const AFREntList<FRFACE>& boss) {
  const Ground ground = GroundOf(boss);
  const FRVector up = WayOut(boss, ground);
  if (up.len() < FR_RESABS) return {};
  const auto isLower = [&](const FRPosition& a, const FRPosition& b) { return (b - a) % up > 0; };
  const FRPosition foot = *std::min_element(ground.points.begin(), ground.points.end(), isLower);
  FRPosition top = foot;
  for (const MOD_FACE face : boss)
    for (const MOD_COEDGE& edge : OuterEdges(face)) top = std::max({top, edge.start_pos(), edge.mid_pos()}, isLower);
  std::ostringstream text;
  text.precision(10);
  text << " depth=" << (top - foot) % normalise(up) << " axis=" << Text(normalise(up));
  return text.str();
}
