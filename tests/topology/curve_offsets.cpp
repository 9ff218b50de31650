/*
 * Checks when FRCurveUtil::AreCurvesOffset calls two curves offsets of each other, and which
 * distance it then reports. The overloads are tried in turn: on whole curves, between given end
 * points, and along section lines that cut both curves. The helpers build the curves in the plane
 * z = 0, so that the expected gaps can be read off the coordinates.
 */
#include <gtest/gtest.h>

#include <Geom_BezierCurve.hxx>
#include <Geom_Ellipse.hxx>

#include "fr/topology.h"
#include "tests/modeler/geometry.h"

namespace {

constexpr double kTolerance = 0.001;

MOD_CURVE Line(const FRPosition& from, const FRPosition& to) {
  return mil_modeler->CreateLineSegment(from, to, 0);
}

MOD_CURVE Circle(double x, double radius) {
  return mil_modeler->CreateCircle({x, 0, 0}, FRZAxis, radius, {x + radius, 0, 0});
}

// An S-shaped cubic from (x, y) to (x + 9, y). Its poles are evenly spaced in x, so x grows
// linearly with the parameter.
MOD_CURVE Wave(double x, double y) {
  TColgp_Array1OfPnt poles(1, 4);
  poles(1) = gp_Pnt(x, y, 0), poles(2) = gp_Pnt(x + 3, y + 9, 0);
  poles(3) = gp_Pnt(x + 6, y - 9, 0), poles(4) = gp_Pnt(x + 9, y, 0);
  return Curve(new Geom_BezierCurve(poles));
}

MOD_CURVE Ellipse(double x, double major, double minor) {
  return Curve(new Geom_Ellipse(gp_Ax2(gp_Pnt(x, 0, 0), gp::DZ()), major, minor));
}

TEST(CurveOffsets, AreToldFromOtherPairs) {
  // The refused pairs have gaps that vary: 5 to 6 between the lines, 1 to 3 between the eccentric
  // circles, and 10 along x but 1 along y between the ellipses. The moved wave reports the length
  // of its shift.
  const struct {
    const char* what;
    MOD_CURVE a, b;
    int offset;
    double distance;
  } cases[] = {
      {"parallel lines", Line({0, 0, 0}, {10, 0, 0}), Line({-2, 5, 0}, {12, 5, 0}), 1, 5},
      {"lines at an angle", Line({0, 0, 0}, {10, 0, 0}), Line({0, 5, 0}, {10, 6, 0}), 0, 0},
      {"concentric circles", Circle(0, 10), Circle(0, 12), 1, 2},
      {"eccentric circles", Circle(0, 10), Circle(1, 12), 0, 0},
      {"a closed curve around another", Ellipse(0, 10, 4), Ellipse(0, 20, 5), 0, 0},
      {"equal waves, one moved aside", Wave(0, 0), Wave(20, 3), 1, std::hypot(20, 3)},
      {"null", MOD_CURVE(), Wave(0, 0), 0, 0},
  };
  for (const auto& c : cases) {
    double distance = 0;
    EXPECT_EQ(FRCurveUtil::AreCurvesOffset(c.a, c.b, distance, kTolerance), c.offset) << c.what;
    if (c.offset) {
      EXPECT_NEAR(distance, c.distance, 1e-6) << c.what;
    }
  }
}

TEST(CurveOffsets, BetweenGivenEndsDontCountMovedCurves) {
  double distance = 0;
  EXPECT_EQ(FRCurveUtil::AreCurvesOffset(Wave(0, 0), Wave(20, 3), distance, {0, 0, 0}, {9, 0, 0}, {20, 3, 0},
                                         {29, 3, 0}, kTolerance),
            0);
  // The two arcs cover different quarters, yet they count, since their circles share a centre.
  EXPECT_EQ(FRCurveUtil::AreCurvesOffset(Circle(0, 10), Circle(0, 12), distance, {10, 0, 0}, {0, 10, 0}, {0, 12, 0},
                                         {-12, 0, 0}, kTolerance),
            1);
  EXPECT_NEAR(distance, 2, 1e-6);
}

TEST(CurveOffsets, CanBeMeasuredAlongSections) {
  MODENT_LIST sections;
  for (const double x : {1., 4., 8.}) sections.push(Line({x, -9, 0}, {x, 20, 0}));
  double distance = 0;
  EXPECT_EQ(FRCurveUtil::AreCurvesOffset(Wave(0, 0), Wave(0, 7), distance, sections, kTolerance), 1);
  EXPECT_NEAR(distance, 7, 1e-6);
  // The wave stands at about 2.07, 0.74 and -2.07 on the sections, so its gaps to y = 7 differ.
  EXPECT_EQ(FRCurveUtil::AreCurvesOffset(Wave(0, 0), Line({0, 7, 0}, {9, 7, 0}), distance, sections, kTolerance), 0);
  // A section that misses both curves is enough to turn the answer to 0.
  sections.push(Line({50, -9, 0}, {50, 20, 0}));
  EXPECT_EQ(FRCurveUtil::AreCurvesOffset(Wave(0, 0), Wave(0, 7), distance, sections, kTolerance), 0);

  FRCurveUtil::DeleteCurves(sections);
  EXPECT_EQ(sections.num_ents(), 0);
}

}  // namespace
