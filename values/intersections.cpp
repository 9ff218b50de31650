/*
 * Finds common points of lines, planes and circles. Directions are normalised first, so products
 * of them are sines and cosines that can be held against FR_RESANG.
 */
#include "fr/values/functions.h"

int IdenticalAxis(const FRPosition& p1, const FRVector& d1, const FRPosition& p2, const FRVector& d2, double tol) {
  // The tolerance serves as an angle, at least FR_RESANG, and as a distance, unchanged.
  return parallel(d1, d2, std::max(tol, FR_RESANG)) != 0 && p2.is_on_line(d1, p1, tol);
}

int FRIntersectLinePlane(const FRPosition& p, const FRVector& d, const FRPosition& onPlane, const FRVector& normal,
                         FRPosition& out) {
  const FRVector along = normalise(d), up = normalise(normal);
  const double slope = along % up;
  // A parallel line gives 0 even when it lies in the plane.
  if (std::fabs(slope) < FR_RESANG) return 0;
  // The height to climb over the slope: 2 at a slope of 0.5 takes 4 along the line.
  out = p + along * ((onPlane - p) % up / slope);
  return 1;
}

int FRIntersectLineLine(const FRPosition& p1, const FRPosition& p2, const FRVector& d1, const FRVector& d2,
                        FRPosition& out) {
  const FRVector u = normalise(d1), v = normalise(d2), link = u * v;
  const double sine2 = link % link;
  if (sine2 < FR_RESANG * FR_RESANG) return 0;
  const FRVector gap = p2 - p1;
  const FRPosition foot1 = p1 + u * (gap * v % link / sine2);
  const FRPosition foot2 = p2 + v * (gap * u % link / sine2);
  // The feet are the nearest points of the two lines; too far apart, the lines pass each other.
  if (foot1.distance(foot2) >= FR_SPLINE_POS_TOL) return 0;
  out = interpolate(foot1, foot2, 0.5);
  return 1;
}

/// The line that both planes share has a point nearest to the centre; the common points
/// lie to both sides of it.
int FRIntersectCirclePlane(const FRPosition& centre, const FRVector& normal, double radius, const FRPosition& onPlane,
                           const FRVector& planeNormal, FRPosition out[2]) {
  const FRVector axis = normalise(normal), up = normalise(planeNormal), along = axis * up;
  if (along.len() < FR_RESANG || !out) return 0;
  const FRVector towards = along * axis / along.len();  // in the circle's plane, up the other one
  const double offset = (onPlane - centre) % up / (towards % up);
  // Stands before the test for a miss, so that a circle just short of the plane still touches it,
  // in one point.
  if (std::fabs(std::fabs(offset) - radius) < FR_RESABS) {
    out[0] = centre + towards * std::copysign(radius, offset);
    return 1;
  }
  if (std::fabs(offset) > radius) return 0;
  // With radius 5 and offset 3 the points lie 4 to each side.
  const FRVector half = along * (std::sqrt(radius * radius - offset * offset) / along.len());
  out[0] = centre + towards * offset - half;
  out[1] = centre + towards * offset + half;
  return 2;
}
