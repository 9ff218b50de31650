/*
 * Checks the intersections of lines, planes and circles, and the functions that recognise a circle
 * or a plane in a set of points. The functions return a count or a yes or no and write their
 * geometry to output arguments. Samples for the circle test come from an arc whose centre, radius
 * and axis are known beforehand.
 */
#include <gtest/gtest.h>

#include <vector>

#include "fr/values.h"

TEST(Intersections, OfLinesPlanesAndCircles) {
  FRPosition out(9, 9, 9), two[2];
  // This line runs parallel to the plane, and the next two pairs are skew and parallel. None of
  // them may touch the output, which is why it starts at a recognisable (9, 9, 9).
  EXPECT_EQ(FRIntersectLinePlane({1, 2, 3}, {1, 0, 0}, {0, 0, 0}, FRZAxis, out), 0);
  EXPECT_EQ(FRIntersectLineLine({0, 0, 0}, {0, 0, 0.01}, FRXAxis, FRYAxis, out), 0);
  EXPECT_EQ(FRIntersectLineLine({0, 0, 0}, {0, 1, 0}, FRXAxis, FRXAxis, out), 0);
  EXPECT_EQ(out, FRPosition(9, 9, 9));
  // The plane z = -1 is reached at 1 + t, 3 + 2t with t = -2, so the line also counts behind its
  // root.
  EXPECT_EQ(FRIntersectLinePlane({1, 2, 3}, {1, 0, 2}, {0, 0, -1}, FRZAxis, out), 1);
  EXPECT_EQ(out, FRPosition(-1, 2, -1));
  // The lines pass 0.0004 apart, which still counts as meeting, and the result lies halfway
  // between them at z = 0.0002.
  EXPECT_EQ(FRIntersectLineLine({-3, 4, 0}, {5, 0, 0.0004}, {2, 0, 0}, {0, 3, 0}, out), 1);
  EXPECT_EQ(out, FRPosition(5, 4, 0.0002));

  const FRPosition centre(1, 1, 0);
  const FRVector slanted(1, 0, 1);
  // In the plane of the circle the slanted plane is the line x = 4, which is 3 from the centre.
  // With radius 5 that leaves y = 1 + 4 and 1 - 4, in either order.
  EXPECT_EQ(FRIntersectCirclePlane(centre, FRZAxis, 5, {4, 0, 0}, slanted, two), 2);
  EXPECT_TRUE((two[0] == FRPosition(4, 5, 0) && two[1] == FRPosition(4, -3, 0)) ||
              (two[1] == FRPosition(4, 5, 0) && two[0] == FRPosition(4, -3, 0)));
  EXPECT_EQ(FRIntersectCirclePlane(centre, FRZAxis, 5, {-4, 0, 0}, slanted, two), 1);
  EXPECT_EQ(two[0], FRPosition(-4, 1, 0));
  EXPECT_EQ(FRIntersectCirclePlane(centre, FRZAxis, 5, {7, 0, 0}, slanted, two), 0);
  // The circle lies in the plane, so there is no single point to report and the count is 0.
  EXPECT_EQ(FRIntersectCirclePlane(centre, FRZAxis, 5, centre, FRZAxis, two), 0);

  EXPECT_TRUE(IdenticalAxis({0, 0, 0}, FRZAxis, {0, 0, 7}, -FRZAxis, FR_RESABS));
  EXPECT_FALSE(IdenticalAxis({0, 0, 0}, FRZAxis, {0.1, 0, 7}, FRZAxis, FR_RESABS));
}

namespace {
/// Samples of an arc about (1, 2, 3) in the plane of x and z, from z towards x.
std::vector<FRPosition> Arc(double radius, double sweep, int n) {
  std::vector<FRPosition> points;
  for (int i = 0; i < n; ++i) {
    // Dividing by n - 1 puts the last sample exactly at the sweep, so a full turn ends where it
    // began. It needs n of at least 2.
    const double t = sweep * i / (n - 1);
    points.push_back({1 + radius * std::sin(t), 2, 3 + radius * std::cos(t)});
  }
  return points;
}
}  // namespace

TEST(PointSets, RecogniseCircles) {
  for (const double sweep : {0.5, FR_PI, 2 * FR_PI}) {
    for (const double radius : {0.01, 40.}) {
      std::vector<FRPosition> points = Arc(radius, sweep, 9);
      FRPosition centre;
      FRVector out;
      FRUnitVector axis;
      ASSERT_EQ(simArePointsCircular(points.data(), 9, centre, out, axis), 1) << sweep;
      EXPECT_EQ(centre, FRPosition(1, 2, 3)) << sweep;
      EXPECT_NEAR(out.z(), radius, FR_RESABS);
      EXPECT_EQ(axis, FRYAxis) << sweep;
      // One sample leaves the plane of the arc by twice the tolerance, which must be enough to
      // refuse the set.
      points[4] += FRVector(0, 2 * FR_SPLINE_POS_TOL, 0);
      EXPECT_EQ(simArePointsCircular(points.data(), 9, centre, out, axis), 0) << sweep;
    }
  }
  // The first and last points coincide as on a full circle, but the points are collinear and must
  // be refused.
  const FRPosition line[] = {{0, 0, 0}, {1, 1, 1}, {3, 3, 3}, {0, 0, 0}};
  FRPosition centre;
  FRVector out;
  FRUnitVector axis;
  EXPECT_EQ(simArePointsCircular(line, 4, centre, out, axis), 0);
  EXPECT_EQ(simArePointsCircular(nullptr, 4, centre, out, axis), 0);
}

TEST(PointSets, RecognisePlanes) {
  std::vector<FRPosition> points = {{0, 0, 5}, {4, 0, 5}, {4, 3, 5}, {0, 3, 5}};
  FRPosition root;
  FRUnitVector normal;
  EXPECT_EQ(simArePointsCoplanar(points.data(), 4, root, normal), 1);
  EXPECT_EQ(normal, FRZAxis);
  EXPECT_NEAR(GetSignedAreaOfPolygon(4, points.data(), -FRZAxis), -12, 1e-12);
  EXPECT_EQ(GetSignedAreaOfPolygon(4, nullptr, FRZAxis), 0);
  EXPECT_EQ(simArePointsCoplanar(points.data(), 2, root, normal), 1);
  EXPECT_EQ(normal.len(), 0) << "two points fix no plane";
  points[3] += FRVector(0, 0, 0.1);
  EXPECT_EQ(simArePointsCoplanar(points.data(), 4, root, normal), 0);
}
