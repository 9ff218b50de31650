/*
 * Measures distances to planes, fits a plane to edges, builds vectors square to a given one and
 * cuts lines and circles with a plane. Results come back through reference parameters, and a
 * return of 0 means there is no answer. The distance methods build on FindDistPointAndPlane, while
 * the cuts pass through HandOut, which puts the points found into a new array that the caller must
 * free with delete[].
 */
#include <cmath>
#include <vector>

#include "fr/profiles/param_utils.h"

int FRParamUtils::FindDistPointAndPlane(const FRPosition& point, const MOD_SURFACE& plane, double& distance) const {
  FRPosition root;
  FRUnitVector normal;
  // On failure `distance` keeps the caller's value, so a caller that ignores the return value has
  // to set it first.
  if (plane.type() != mil_surf_type::plane || !plane.get_plane_params(root, normal)) return 0;
  distance = std::abs((point - root) % FRVector(normal));
  return 1;
}

int FRParamUtils::FindDistParallelSurfs(const MOD_SURFACE& a, const MOD_SURFACE& b, double& distance) const {
  FRPosition rootA, rootB;
  FRUnitVector normalA, normalB;
  if (!a.get_plane_params(rootA, normalA) || !b.get_plane_params(rootB, normalB)) return 0;
  // Any point of one plane will do once the two are parallel, so the root of `a` is measured
  // against `b`. Planes that are not parallel give 0 and leave `distance` alone.
  return parallel(normalA, normalB) && FindDistPointAndPlane(rootA, b, distance);
}

int FRParamUtils::FindDistEdgesAndPlane(const MODENT_LIST& edges, const MOD_SURFACE& plane, double& least,
                                        double& most) const {
  FRPosition root;
  FRUnitVector normal;
  if (!plane.get_plane_params(root, normal)) return 0;
  // Distances are unsigned, so 0 is a valid start for the maximum. An empty list still returns 1,
  // with `most` at 0 and `least` untouched.
  most = 0;
  for (int i = 0; i < edges.num_ents(); ++i) {
    FRPosition farthest, nearest;
    MOD_EDGE(edges[i]).coedge().get_maxmin_points(normal, farthest, nearest);
    double far = 0, near = 0;
    FindDistPointAndPlane(farthest, plane, far);
    FindDistPointAndPlane(nearest, plane, near);
    most = std::max(most, far);
    // The first edge seeds the minimum, because the caller's value may be anything. Near distances
    // of 4, 2 and 7 take `least` through 4, 2 and 2.
    least = i == 0 ? near : std::min(least, near);
  }
  return 1;
}

int FRParamUtils::CreatePlaneFromEdges(const MODENT_LIST& edges, MOD_SURFACE& plane) const {
  if (edges.num_ents() == 0) return 0;
  const MOD_EDGE first(edges[0]);
  std::vector<FRPosition> points;
  if (edges.num_ents() == 1) {
    // A single straight edge lies in countless planes, so it cannot define one.
    if (first.analytic_type() == mil_curve_type::line) return 0;
    // A single curve gives three points: its start, its middle and the one added below. The end
    // would not do, because on a closed curve it is the start again.
    points.push_back(first.start_pos());
  }
  for (const MOD_EDGE edge : edges) points.push_back(edge.mid_pos());
  double start = 0, end = 0;
  first.coedge().start_end_params_pos(start, end);
  // The extra point lies three quarters along the first edge, away from its middle, so two edges
  // also give three points. With parameters from 2 to 10 it is taken at 2 + 0.75 * 8 = 8.
  points.push_back(first.coedge().param_pos(start + 0.75 * (end - start)));
  FRPosition root;
  FRUnitVector normal;
  return simArePointsCoplanar(points.data(), static_cast<int>(points.size()), root, normal) &&
         mil_modeler->CreatePlaneSurface(root, normal, plane);
}

int FRParamUtils::GetPerpendicularVector(const FRVector& v, FRVector& first, FRVector& second) const {
  // Two components of the result are set to 1 and the third is solved so that the dot product
  // vanishes; the divisor must therefore not be near zero. For (2, 3, 4) the first vector is
  // (-3.5, 1, 1), and -7 + 3 + 4 = 0.
  if (std::abs(v.x()) >= FR_RESABS) {
    first = {(-v.y() - v.z()) / v.x(), 1, 1};
  } else if (std::abs(v.y()) >= FR_RESABS) {
    first = {1, (-v.x() - v.z()) / v.y(), 1};
  } else if (std::abs(v.z()) >= FR_RESABS) {
    first = {1, 1, (-v.x() - v.y()) / v.z()};
  } else {
    // A vector without length has no perpendicular; both outputs stay as they were.
    return 0;
  }
  // The cross product is square to both `v` and `first`. Neither result is scaled to unit length.
  second = v * first;
  return 1;
}

namespace {

int HandOut(const FRPosition* found, int n, int& count, FRPosition*& points) {
  count = n;
  // Ownership of the array passes to the caller. Without points the pointer is null, so nothing
  // has to be freed.
  points = n > 0 ? new FRPosition[n] : nullptr;
  std::copy(found, found + n, points);
  return n;
}

int CutCircle(const FRPosition& centre, const FRUnitVector& axis, double radius, const FRPosition& onPlane,
              const FRUnitVector& normal, int& count, FRPosition*& points) {
  FRPosition found[2];
  return HandOut(found, FRIntersectCirclePlane(centre, axis, radius, onPlane, normal, found), count, points);
}

int CutLine(const FRPosition& root, const FRUnitVector& direction, const FRPosition& onPlane,
            const FRUnitVector& normal, int& count, FRPosition*& points) {
  FRPosition found;
  return HandOut(&found, FRIntersectLinePlane(root, direction, onPlane, normal, found), count, points);
}

}  // namespace

int FRParamUtils::IntersectCirclePlane(const MOD_EDGE& edge, const FRPosition& onPlane, const FRUnitVector& normal,
                                       int& count, FRPosition*& points) const {
  FRPosition centre;
  FRUnitVector axis;
  double radius = 0;
  // This exit does not touch `count` and `points`, which is why IntersectCurvePlane clears them
  // before it comes here.
  if (!edge.getAnalyticCircleParams(centre, axis, radius)) return 0;
  return CutCircle(centre, axis, radius, onPlane, normal, count, points);
}

/// The whole line or circle counts, also beyond the edge, which tells what a spline is. 0 for other curves.
int FRParamUtils::IntersectCurvePlane(const MOD_EDGE& edge, const MOD_CURVE& curve, const FRPosition& onPlane,
                                      const FRUnitVector& normal, int& count, FRPosition*& points) const {
  count = 0;
  points = nullptr;
  FRPosition root;
  FRUnitVector direction;
  double radius = 0;
  switch (curve.type()) {
    case mil_curve_type::line:
      // The number of points becomes a plain 0 or 1 here. A line that misses the plane thus
      // returns 0, just like a curve of an unsupported type.
      return curve.getLineParams(root, direction) && CutLine(root, direction, onPlane, normal, count, points);
    case mil_curve_type::notAnalytic:
      return edge.getAnalyticLineParams(root, direction) && CutLine(root, direction, onPlane, normal, count, points);
    case mil_curve_type::circle:
      return curve.getCircleParams(root, direction, radius) &&
             CutCircle(root, direction, radius, onPlane, normal, count, points);
    case mil_curve_type::general:
      return IntersectCirclePlane(edge, onPlane, normal, count, points) > 0;
    default:
      return 0;
  }
}

int FRParamUtils::GetCurvePeriodicity(const MOD_CURVE& curve, int& isPeriodic, double& period) const {
  FRInterval range;
  FRPosition start, end;
  curve.getInterval(range);
  curve.eval_position(range.low(), start);
  curve.eval_position(range.high(), end);
  // A curve counts as periodic when its two ends meet, and the period is then the length of its
  // parameter range. For an open curve `period` is not written.
  isPeriodic = start == end;
  if (isPeriodic) period = range.length();
  return 1;
}
