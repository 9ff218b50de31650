/*
 * Measures how deep a line of sight first strikes a face: Meet gathers the crossings with the
 * face's underlying surface, and DepthOf keeps the least deep one that also lies on the face.
 */
#include "pockets/setup/line_of_sight.h"

double McPocketLineOfSight::DepthOf(const MOD_FACE& face, double limit) {
  double nearest = limit;
  for (const FRPosition& point : Meet(face)) {
    const double depth = m_plane.Depth(point);
    if (depth < nearest && face.isOnFace(point)) nearest = depth;
  }
  return nearest;
}

std::vector<FRPosition> McPocketLineOfSight::Meet(const MOD_FACE& face) {
  FRPosition point;
  FRUnitVector normal;
  if (face.is_planar()) {
    face.GetSimplifiedPlaneParams(point, normal);
    if (!FRIntersectLinePlane(m_from, m_plane.Direction, point, normal, point)) return {};
    return {point};
  }
  constexpr double kFar = 1e5;  // as far as planes reach
  // Built once, from the plane towards the body, then shared by later curved faces until the
  // destructor deletes it.
  if (m_line.isNULL()) m_line = mil_modeler->CreateLineSegment(m_from, m_from - m_plane.Direction * kFar, 0);
  int count = 0;
  FRPosition* points = nullptr;
  MilIntersectors::IntersectSurfaceWithCurve(face.geometry(), m_line, count, points);
  const std::vector<FRPosition> met(points, points + count);
  delete[] points;
  return met;
}
