#include <GC_MakeCircle.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Hyperbola.hxx>
#include <Geom_Line.hxx>
#include <Geom_Parabola.hxx>
#include <TColgp_Array1OfPnt.hxx>

#include "modeler/edits/edit.h"
#include "modeler/records/occt_values.h"
#include "tests/modeler/geometry.h"

namespace {

Handle(Geom_BSplineCurve) Knot(bool closed) {
  const int n = 9;
  TColgp_Array1OfPnt poles(1, n);
  for (int i = 0; i < n; ++i) poles(i + 1) = gp_Pnt(8 * std::cos(i * 2.8), 8 * std::sin(i * 2.8), i % 3);
  TColStd_Array1OfReal knots(1, closed ? n + 1 : n - 2);
  TColStd_Array1OfInteger times(1, knots.Length());
  times.Init(1);
  for (int i = 1; i <= knots.Length(); ++i) knots(i) = i;
  if (!closed) times(1) = times(knots.Length()) = 4;
  return new Geom_BSplineCurve(poles, knots, times, 3, closed);
}

}  // namespace

TEST(Curves, NearestPointIsTheGlobalOneWithinTheLimits) {
  const struct {
    const char* what;
    MOD_CURVE curve;
  } cases[] = {
      {"line", Curve(new Geom_Line(gp_Pnt(1, 2, 3), gp_Dir(1, 1, 0)), -3, 5)},
      {"arc across the seam", Curve(new Geom_Circle(gp_Ax2(), 6), 5, 8)},
      {"ellipse", Curve(new Geom_Ellipse(gp_Ax2(), 9, 2))},
      {"elliptic arc", Curve(new Geom_Ellipse(gp_Ax2(), 9, 2), 2, 7)},
      {"parabola", Curve(new Geom_Parabola(gp_Ax2(), 0.5), -9, 9)},
      {"hyperbola", Curve(new Geom_Hyperbola(gp_Ax2(), 2, 1), -2, 2)},
      {"spline", Curve(Knot(false))},
      {"part of a spline", Curve(Knot(false), 2.2, 5.9)},
      {"closed spline", Curve(Knot(true))},
      {"closed spline across the seam", Curve(Knot(true), 8, 13)},
  };
  for (const auto& c : cases) {
    FRInterval limits;
    c.curve.getInterval(limits);
    for (int k = 0; k < 100; ++k) {
      const FRPosition p(k * 7 % 19 - 9, k * 11 % 17 - 8, k * 5 % 7 - 3);
      double least = 1e9;
      for (int i = 0; i <= 2000; ++i) {
        FRPosition on;
        c.curve.eval_position(limits.low() + limits.length() * i / 2000, on);
        least = std::min(least, p.distance(on));
      }
      FRPosition foot;
      ASSERT_EQ(c.curve.GetClosestPoint(p, foot), 1);
      EXPECT_LT(foot.distance(p), least + 1e-9) << c.what << " " << k;
      EXPECT_TRUE(c.curve.TestPointOnCurve(foot, 0)) << c.what << " " << k;
    }
  }
}

TEST(Curves, ParametersFallIntoTheLimits) {
  const MOD_CURVE turn = Curve(new Geom_Circle(gp_Ax2(), 5), 1, 1 + 2 * FR_PI);
  double t = 0;
  FRPosition p;
  turn.eval_position(0.5, p);
  turn.GetParam(p, t);
  EXPECT_NEAR(t, 0.5 + 2 * FR_PI, 1e-12);
  turn.eval_position(1 - 1e-9, p);
  turn.GetParam(p, t);
  EXPECT_EQ(t, 1) << "the seam is the start";
  const MOD_CURVE segment = Curve(new Geom_Line(gp_Pnt(), gp_Dir(1, 0, 0)), 0, 5);
  segment.GetParam({9, 1, 0}, t);
  EXPECT_DOUBLE_EQ(t, 9) << "beyond the limits";
  EXPECT_TRUE(segment.TestPointOnCurve({9, 0, 0}, 1));
  EXPECT_FALSE(segment.TestPointOnCurve({9, 0, 0}, 0));
}

TEST(Curves, IntervalBetweenPositions) {
  const MOD_CURVE circle = Curve(new Geom_Circle(gp_Ax2(), 1));
  const MOD_CURVE line = Curve(new Geom_Line(gp_Pnt(), gp_Dir(1, 0, 0)));
  const FRPosition east(1, 0, 0), north(0, 1, 0);
  const struct {
    const char* what;
    MOD_CURVE curve;
    FRPosition from, to;
    double low, high;
  } cases[] = {
      {"quarter", circle, east, north, 0, FR_PI_by_2},
      {"the other way round", circle, north, east, FR_PI_by_2, 2 * FR_PI},
      {"whole turn", circle, north, north, FR_PI_by_2, 2.5 * FR_PI},
      {"line backwards", line, {7, 0, 0}, {3, 0, 0}, 3, 7},
  };
  for (const auto& c : cases) {
    FRInterval range;
    ASSERT_EQ(c.curve.getInterval(range, &c.from, &c.to), 1);
    EXPECT_NEAR(range.low(), c.low, 1e-12) << c.what;
    EXPECT_NEAR(range.high(), c.high, 1e-12) << c.what;
  }
}

TEST(Curves, MeasureAndDescribeThemselves) {
  const MOD_CURVE ellipse = Curve(new Geom_Ellipse(gp_Ax2(gp_Pnt(1, 2, 3), gp::DZ()), 5, 3));
  EXPECT_NEAR(ellipse.length(0, 2 * FR_PI), 25.526998863398124, 1e-6);
  EXPECT_NEAR(ellipse.length(2, 1), ellipse.length(1, 2), 1e-12);
  FRPosition centre;
  FRUnitVector axis1, axis2;
  double r1, r2;
  ASSERT_EQ(ellipse.getEllipseParams(centre, r1, axis1, r2, axis2), 1);
  EXPECT_TRUE(centre == FRPosition(1, 2, 3) && r1 == 5 && r2 == 3 && axis1 == FRXAxis && axis2 == FRYAxis);
  EXPECT_EQ(ellipse.getCircleParams(centre, axis1, r1), 0);
  EXPECT_EQ(ellipse.type(), mil_curve_type::ellipse);
  EXPECT_EQ(MOD_CURVE().type(), mil_curve_type::general);

  MOD_BODY wire;
  const MOD_CURVE circle = Curve(new Geom_Circle(gp_Ax2(), 2));
  ASSERT_EQ(circle.createWireBody({0, 2 * FR_PI}, wire), 1);
  EXPECT_EQ(wire.data()->edges.count, 1);
  EXPECT_EQ(wire.data()->vertices.count, 1);
  KillBody(wire.data());
}
