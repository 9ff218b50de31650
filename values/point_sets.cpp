/*
 * Tests whether points lie on a circle or in a plane. Both tests take a triangle of well separated
 * points, derive the circle or plane from it and then hold all points against that. Results are
 * written only on success.
 */
#include "values/point_sets.h"

#include "fr/values/functions.h"

namespace {

struct Triangle {
  FRPosition a, b, c;
  FRUnitVector normal;  // null when the points are collinear
};

/// Three of the points as far apart as a linear search finds them: the first, the one
/// farthest from it, and the one farthest from the line through both. Neighbouring
/// samples, or the coinciding ends of a closed curve, would fix no reliable plane.
Triangle WellSeparated(const FRPosition* points, int n) {
  const auto farthest = [&](auto distance) {
    return *std::max_element(points, points + n,
                             [&](const FRPosition& p, const FRPosition& q) { return distance(p) < distance(q); });
  };
  Triangle t;
  t.a = points[0];
  t.b = farthest([&](const FRPosition& p) { return p.distance(t.a); });
  const FRVector line = normalise(t.b - t.a);
  // The line has unit length, so the length of the cross product is the distance from it.
  t.c = farthest([&](const FRPosition& p) { return (line * (p - t.a)).len(); });
  t.normal = normalise(line * (t.c - t.a));
  // Turns the normal so that the points run counter-clockwise about it, which gives the axis of a
  // circle its sense.
  if (GetSignedAreaOfPolygon(n, points, t.normal) < 0) t.normal = -t.normal;
  return t;
}

bool IsNull(const FRUnitVector& v) {
  return v % v == 0;
}

FRPosition CircumCentre(const Triangle& t) {
  const FRVector ab = t.b - t.a, ac = t.c - t.a, up = ab * ac;
  // Divides by zero for collinear points, so the caller tests the normal first. With ab = (2,0,0)
  // and ac = (0,2,0) the centre is a + (1,1,0).
  return t.a + (up * ab * (ac % ac) + ac * up * (ab % ab)) / (2 * (up % up));
}

}  // namespace

double GetSignedAreaOfPolygon(int n, const FRPosition* points, const FRVector& normal) {
  FRVector twice;
  // Adds up a fan of triangles from the first point. A unit square gives 1 + 1, halved to 1, or -1
  // against the normal. Null or fewer than three points give 0.
  for (int i = 2; points && i < n; ++i) twice += (points[i - 1] - points[0]) * (points[i] - points[0]);
  return twice % normalise(normal) / 2;
}

bool LieOnCircle(const FRPosition* points, int n, double tol, FRPosition& centre, FRVector& radiusVector,
                 FRUnitVector& axis) {
  if (!points || n < 3) return false;
  const Triangle t = WellSeparated(points, n);
  if (IsNull(t.normal)) return false;
  const FRPosition middle = CircumCentre(t);
  const double radius = middle.distance(t.a);
  const bool circular = std::all_of(points, points + n, [&](const FRPosition& p) {
    const FRVector out = p - middle;
    const double height = out % t.normal, reach = (out - t.normal * height).len();
    // Distance from the circle itself: with radius 5, a point at height 3 and reach 9 is hypot(3,
    // 4) = 5 away.
    return std::hypot(height, reach - radius) < tol;
  });
  if (!circular) return false;
  centre = middle;
  radiusVector = points[0] - middle;
  axis = t.normal;
  return true;
}

int simArePointsCircular(const FRPosition* points, int n, FRPosition& centre, FRVector& radiusVector,
                         FRUnitVector& axis) {
  return LieOnCircle(points, n, FR_SPLINE_POS_TOL, centre, radiusVector, axis);
}

bool LieInPlane(const FRPosition* points, int n, double tol, FRUnitVector& normal) {
  // WellSeparated reads the first point, so it isn't called for fewer than three, which may be
  // none.
  const Triangle t = n < 3 ? Triangle() : WellSeparated(points, n);
  const bool coplanar =
      std::all_of(points, points + n, [&](const FRPosition& p) { return p.is_on_plane(t.normal, t.a, tol); });
  if (coplanar) normal = t.normal;
  return coplanar;
}

int simArePointsCoplanar(const FRPosition* points, int n, FRPosition& root, FRUnitVector& normal) {
  // A null array passes only when there are no points.
  if ((n > 0 && !points) || !LieInPlane(points, n, FR_SPLINE_POS_TOL, normal)) return 0;
  root = n > 0 ? points[0] : FRPosition();
  return 1;
}
