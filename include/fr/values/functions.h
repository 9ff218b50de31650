#pragma once

#include "fr/export.h"
#include "fr/values/vectors.h"

/// 1 for the same direction, -1 for opposite ones, else 0. Null vectors are parallel to none.
inline int parallel(const FRVector& a, const FRVector& b, double tol = FR_RESANG) {
  const FRVector u = normalise(a), v = normalise(b);
  if (u % u == 0 || v % v == 0) return 0;
  if ((u - v).len() < tol) return 1;
  return (u + v).len() < tol ? -1 : 0;
}

inline int perpendicular(const FRVector& a, const FRVector& b, double tol = FR_RESANG) {
  const FRVector u = normalise(a), v = normalise(b);
  return u % u != 0 && v % v != 0 && std::fabs(u % v) < tol;
}

inline int POSEQ(const FRPosition& a, const FRPosition& b, double tol) {
  return a.distance(b) < tol;
}

/// a + factor * (b - a).
inline FRPosition interpolate(const FRPosition& a, const FRPosition& b, double factor) {
  return a + factor * (b - a);
}

/// One line: parallel in either sense, and p2 within `tol` of the first line.
FR_API int IdenticalAxis(const FRPosition& p1, const FRVector& d1, const FRPosition& p2, const FRVector& d2,
                         double tol);

/// 0 when parallel, `out` untouched.
FR_API int FRIntersectLinePlane(const FRPosition& p, const FRVector& d, const FRPosition& onPlane,
                                const FRVector& normal, FRPosition& out);

/// The middle of the shortest link when that is below FR_SPLINE_POS_TOL, since fitted
/// lines never meet exactly; else 0, `out` untouched. Both points come first.
FR_API int FRIntersectLineLine(const FRPosition& p1, const FRPosition& p2, const FRVector& d1, const FRVector& d2,
                               FRPosition& out);

/// Number of common points, 0 to 2; 1 when tangent, 0 for a circle in the plane.
FR_API int FRIntersectCirclePlane(const FRPosition& centre, const FRVector& normal, double radius,
                                  const FRPosition& onPlane, const FRVector& planeNormal, FRPosition out[2]);

/// Area of a closed polygon, positive when it runs counter-clockwise seen from the normal's tip.
FR_API double GetSignedAreaOfPolygon(int n, const FRPosition* points, const FRVector& normal);

/// 1 when at least three points lie on one circle within FR_SPLINE_POS_TOL, 0 when they
/// are collinear. The radius vector runs from the centre to the first point, and the
/// points run counter-clockwise about the axis.
FR_API int simArePointsCircular(const FRPosition* points, int n, FRPosition& centre, FRVector& radiusVector,
                                FRUnitVector& axis);

/// 1 when the points lie in one plane within FR_SPLINE_POS_TOL. Points that fix no plane,
/// fewer than three or collinear, count as coplanar with a null normal.
FR_API int simArePointsCoplanar(const FRPosition* points, int n, FRPosition& root, FRUnitVector& normal);
