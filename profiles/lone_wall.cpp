#include "profiles/lone_wall.h"

#include <vector>

namespace {

/// Crosses the plane in one point, at an end at most: not an edge that lies in the plane.
bool Crosses(const MOD_EDGE& edge, const FRPosition& onPlane, const FRUnitVector& normal) {
  const double start = (edge.start_pos() - onPlane) % FRVector(normal);
  const double end = (edge.end_pos() - onPlane) % FRVector(normal);
  return std::abs(end - start) > FR_RESABS && std::min(start, end) < FR_RESABS && std::max(start, end) > -FR_RESABS;
}

std::vector<MOD_EDGE> CrossedBorders(const MOD_FACE& wall, const FRPosition& onPlane, const FRUnitVector& normal) {
  MODENT_LIST edges;
  wall.GetAllExternalEdges(edges);
  std::vector<MOD_EDGE> crossed;
  for (const MOD_EDGE edge : edges)
    if (Crosses(edge, onPlane, normal)) crossed.emplace_back(edge);
  return crossed;
}

/// Where a closed section begins; `onPlane` itself when it lies on one, or on none.
FRPosition StartOfSection(const MOD_FACE& wall, const FRPosition& onPlane, const FRUnitVector& normal) {
  MOD_SURFACE plane;
  MODENT_LIST sections;
  if (!mil_modeler->CreatePlaneSurface(onPlane, normal, plane)) return onPlane;
  MilIntersectors::IntersectSurfaceWithSurface(wall.geometry(), plane, sections);
  for (const MOD_CURVE curve : sections)
    if (curve.TestPointOnCurve(onPlane, 0)) return onPlane;
  FRInterval range;
  FRPosition start = onPlane;
  if (sections.num_ents() > 0 && MOD_CURVE(sections[0]).getInterval(range))
    MOD_CURVE(sections[0]).eval_position(range.low(), start);
  return start;
}

}  // namespace

FRFaceWithLimits* BoundLoneWall(const MOD_FACE& wall, const FRPosition& onPlane, const FRUnitVector& normal) {
  const std::vector<MOD_EDGE> borders = CrossedBorders(wall, onPlane, normal);
  if (borders.size() == 2) return new FRFaceWithLimits(wall, FREDGE(borders[0]), FREDGE(borders[1]));
  const FRPosition start = StartOfSection(wall, onPlane, normal);
  return new FRFaceWithLimits(wall, start, start);
}
