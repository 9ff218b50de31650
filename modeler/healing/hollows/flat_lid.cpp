/*
 * Finds one flat surface to close a slot whose walls run on into round faces. Borders between
 * walls and such faces give sample points, a plane is fitted through them, and the caller's
 * FacesBeyond receives it with the rims, for HollowCast to build lids on.
 */
#include "modeler/healing/hollows/flat_lid.h"

#include <Geom_Plane.hxx>
#include <algorithm>
#include <cmath>

#include "modeler/geometry/geometry.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/records/occt_values.h"

namespace {

/// Round faces that go on from a wall nearly smoothly.
bool IsRim(MDLCoEdge* wall) {
  // Normals at the middle of the edge may differ by about 14 degrees.
  constexpr double kNearlySmooth = 0.97;  // cosine; fins taper
  MDLFace* const beyond = wall->partner[0]->loop->face;
  const FRPosition p = MOD_COEDGE(wall).mid_pos();
  return !MOD_FACE(beyond).is_planar() &&
         MOD_FACE(beyond).normal(p) % MOD_FACE(wall->loop->face).normal(p) > kNearlySmooth;
}

/// The plane through all of the points, with the hollow behind it.
std::optional<SurfaceState> PlaneThrough(const std::vector<FRPosition>& points, const FaceGroup& walls) {
  const auto farthest = [&](const auto& distance) {
    return *std::max_element(points.begin(), points.end(),
                             [&](const FRPosition& a, const FRPosition& b) { return distance(a) < distance(b); });
  };
  const FRPosition from = points.front();
  const FRUnitVector along(farthest([&](const FRPosition& p) { return p.distance(from); }) - from);
  const FRVector across = farthest([&](const FRPosition& p) { return (along * (p - from)).len(); }) - from;
  // The length is the third point's distance from the line through the first two: points all on
  // one line fix no plane.
  if ((along * across).len() < FR_SPLINE_POS_TOL) return {};
  FRUnitVector out(along * across);
  double before = 0, behind = 0;
  for (const MDLFace* wall : walls)
    ForEachSide(wall, [&](MDLCoEdge* side) {
      const double height = (MOD_COEDGE(side).mid_pos() - from) % out;
      before = std::max(before, height), behind = std::max(behind, -height);
    });
  // Walls reaching 5 before and 0 behind flip the normal; with 5 and 2 they lie on both sides, and
  // the plane is refused.
  if (before > behind) out = -out;
  const bool isFlat = std::all_of(points.begin(), points.end(),
                                  [&](const FRPosition& p) { return std::fabs((p - from) % out) < FR_SPLINE_POS_TOL; });
  if (!isFlat || std::min(before, behind) > FR_SPLINE_POS_TOL) return {};
  return NaturalSurface(new Geom_Plane(ToPnt(from), ToDir(out)));
}

}  // namespace

bool CloseBetweenRims(const FaceGroup& walls, FacesBeyond& beyond) {
  const FaceSet set(walls.begin(), walls.end());
  std::vector<FRPosition> points;
  for (const MDLFace* wall : walls)
    ForEachSide(wall, [&](MDLCoEdge* side) {
      if (set.count(side->partner[0]->loop->face) || !IsRim(side)) return;
      beyond.rims.insert(side->partner[0]->loop->face);
      const MOD_COEDGE border(side);
      // With the middle, an arc that bulges out of the plane of its ends is noticed.
      points.insert(points.end(), {border.start_pos(), border.mid_pos(), border.end_pos()});
    });
  // Happens even when no plane is found, so a false result can still leave beyond changed.
  for (const MDLFace* rim : beyond.rims) beyond.lids.erase(rim);
  if (!points.empty()) beyond.flat = PlaneThrough(points, walls);
  return beyond.flat.has_value();
}
