/*
 * Checks the curve helpers of FRCurveUtil: telling offset pairs, transforming a curve, and
 * following a curve across a region of faces. Offsets are tried on free curves, between end
 * points, along sections and on the edges of a solid. The free curves come from the small builders
 * at the top, while the solids and the lookups by point come from the shared test headers.
 */
#include <gtest/gtest.h>

#include <Geom_BezierCurve.hxx>
#include <Geom_Ellipse.hxx>

#include "tests/modeler/geometry.h"
#include "tests/topology/parts.h"

namespace {

constexpr double kTolerance = 0.001;

MOD_CURVE Line(const FRPosition& from, const FRPosition& to) {
  return mil_modeler->CreateLineSegment(from, to, 0);
}

MOD_CURVE Circle(double x, double radius) {
  return mil_modeler->CreateCircle({x, 0, 0}, FRZAxis, radius, {x + radius, 0, 0});
}

// The middle poles lie 9 above and 9 below the end points, so the curve crosses its own chord and
// is not symmetric about it.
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
    // The distance is compared only for pairs that count as offsets; the 0 in the other rows is a
    // filler.
    if (c.offset) {
      EXPECT_NEAR(distance, c.distance, 1e-6) << c.what;
    }
  }
}

TEST(CurveOffsets, BetweenGivenEndsDontCountMovedCurves) {
  double distance = 0;
  // Without end points the same two waves count as offsets by their shift, but here the answer
  // must be 0.
  EXPECT_EQ(FRCurveUtil::AreCurvesOffset(Wave(0, 0), Wave(20, 3), distance, {0, 0, 0}, {9, 0, 0}, {20, 3, 0},
                                         {29, 3, 0}, kTolerance),
            0);
  EXPECT_EQ(FRCurveUtil::AreCurvesOffset(Circle(0, 10), Circle(0, 12), distance, {10, 0, 0}, {0, 10, 0}, {0, 12, 0},
                                         {-12, 0, 0}, kTolerance),
            1);
  EXPECT_NEAR(distance, 2, 1e-6);
}

TEST(CurveOffsets, CanBeMeasuredAlongSections) {
  MODENT_LIST sections;
  // Each section runs from y = -9 to y = 20, long enough to cross both waves, whose heights stay
  // well within that range.
  for (const double x : {1., 4., 8.}) sections.push(Line({x, -9, 0}, {x, 20, 0}));
  double distance = 0;
  EXPECT_EQ(FRCurveUtil::AreCurvesOffset(Wave(0, 0), Wave(0, 7), distance, sections, kTolerance), 1);
  EXPECT_NEAR(distance, 7, 1e-6);
  EXPECT_EQ(FRCurveUtil::AreCurvesOffset(Wave(0, 0), Line({0, 7, 0}, {9, 7, 0}), distance, sections, kTolerance), 0);
  sections.push(Line({50, -9, 0}, {50, 20, 0}));
  EXPECT_EQ(FRCurveUtil::AreCurvesOffset(Wave(0, 0), Wave(0, 7), distance, sections, kTolerance), 0);

  FRCurveUtil::DeleteCurves(sections);
  EXPECT_EQ(sections.num_ents(), 0);
}

TEST(CurveOffsets, OfEdges) {
  // The wide bore, 20 across and 4 deep, and the narrow one through the block leave a step at z =
  // -4. Its rims have radii 10 and 5, hence the distance 5. The sides at an angle lie on the top
  // and the bottom and never meet, so parallelism is what counts, not contact.
  const MOD_BODY body = Block(60, 40, 10) - Drill(20, 4) - Drill(10, 10);
  const struct {
    const char* what;
    FRPosition a, b;
    int offset;
    double distance;
  } cases[] = {
      {"opposite sides", {30, 0, 0}, {-30, 0, 0}, 1, 60},    {"sides that meet", {30, 0, 0}, {0, 20, 0}, 0, 0},
      {"sides at an angle", {30, 0, 0}, {0, 20, -10}, 0, 0}, {"rims of a step", {10, 0, -4}, {5, 0, -4}, 1, 5},
      {"rim and side", {10, 0, 0}, {30, 0, 0}, 0, 0},
  };
  for (const auto& c : cases) {
    double distance = 0;
    EXPECT_EQ(FRCurveUtil::AreCurvesOffset(EdgeAt(body, c.a), EdgeAt(body, c.b), distance, kTolerance), c.offset)
        << c.what;
    if (c.offset) {
      EXPECT_NEAR(distance, c.distance, 1e-6) << c.what;
    }
  }
}

TEST(Curves, AreTransformed) {
  MOD_CURVE moved;
  EXPECT_EQ(FRCurveUtil::TransformCurve(Wave(0, 0), GetTranslateTransf({0, 0, 5}), moved), 1);
  // The wave ends at (9, 0, 0), so the lifted copy must pass through (9, 0, 5).
  EXPECT_TRUE(moved.TestPointOnCurve({9, 0, 5}, 0));
  EXPECT_EQ(FRCurveUtil::TransformCurve(MOD_CURVE(), FRTransf(), moved), 0);
}

TEST(Curves, AreFollowedAcrossARegion) {
  const MOD_BODY body = Block(60, 40, 10);
  const FRRegion top(FacesAt(body, {{0, 0, 0}}));
  FRPosition start, end;
  // The line gains 3 in x over 60 in y. It enters the top at y = -20 with x = 5.5 and leaves at y
  // = 20 with x = 5 + 3 * 50 / 60 = 7.5.
  EXPECT_EQ(FRCurveUtil::GetStartAndEndOfCurve(Line({5, -30, 0}, {8, 30, 0}), {5.5, -20, 0}, &top, start, end), 1);
  EXPECT_EQ(start, FRPosition(5.5, -20, 0));
  EXPECT_EQ(end, FRPosition(7.5, 20, 0));
  // At y = 0 the line is at x = 6.5, so the given start is not on it and the call returns 0.
  EXPECT_EQ(FRCurveUtil::GetStartAndEndOfCurve(Line({5, -30, 0}, {8, 30, 0}), {5, 0, 0}, &top, start, end), 0);
}

}  // namespace
