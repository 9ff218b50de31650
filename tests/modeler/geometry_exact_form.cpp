#include <GeomConvert.hxx>
#include <GeomConvert_ApproxCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Line.hxx>
#include <Geom_Parabola.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <TColgp_Array1OfPnt.hxx>

#include "modeler/occt_values.h"
#include "tests/modeler/geometry.h"

namespace {

Handle(Geom_Curve) AsSpline(const Handle(Geom_Curve) & geom, double t0, double t1) {
  return GeomConvert::CurveToBSplineCurve(new Geom_TrimmedCurve(geom, t0, t1));
}
/// Not rational, and only close to the curve, as many systems write them.
Handle(Geom_Curve) Approximated(const Handle(Geom_Curve) & geom, double t0, double t1) {
  return GeomConvert_ApproxCurve(new Geom_TrimmedCurve(geom, t0, t1), 1e-7, GeomAbs_C2, 50, 6).Curve();
}

}  // namespace

TEST(ExactForm, CurvesWrittenAsSplinesBecomeWhatTheyAre) {
  const gp_Ax2 frame(gp_Pnt(3, -2, 5), gp_Dir(1, 2, 2), gp_Dir(2, -2, 1));
  const Handle(Geom_Curve) line = new Geom_Line(frame.Axis()), circle = new Geom_Circle(frame, 7);
  const Handle(Geom_Curve) ellipse = new Geom_Ellipse(frame, 9, 4), parabola = new Geom_Parabola(frame, 3);
  const double turn = 2 * FR_PI;
  TColgp_Array1OfPnt back(1, 4);
  for (int i = 1; i <= 4; ++i) back(i) = gp_Pnt(i % 3 * 5, 0, 0);
  TColStd_Array1OfReal knots(1, 2);
  TColStd_Array1OfInteger times(1, 2);
  knots(1) = 0, knots(2) = 1, times.Init(4);

  const struct {
    const char* what;
    Handle(Geom_Curve) geom;
    mil_curve_type type;
    double sweep;  // of the new parameter
  } cases[] = {
      {"line", AsSpline(line, -3, 8), mil_curve_type::line, 11},
      {"arc", AsSpline(circle, 2, 5), mil_curve_type::circle, 3},
      {"arc over more than half a turn", AsSpline(circle, 1, 7), mil_curve_type::circle, 6},
      {"circle", AsSpline(circle, 0, turn), mil_curve_type::circle, turn},
      {"approximated arc", Approximated(circle, 2, 5), mil_curve_type::circle, 3},
      {"elliptic arc", AsSpline(ellipse, 1, 3), mil_curve_type::ellipse, 2},
      {"ellipse", AsSpline(ellipse, 0, turn), mil_curve_type::ellipse, turn},
      {"approximated ellipse", Approximated(ellipse, 0, turn), mil_curve_type::ellipse, turn},
      {"parabola", AsSpline(parabola, -5, 5), mil_curve_type::general, 10},
      {"there and back on a line", new Geom_BSplineCurve(back, knots, times, 3), mil_curve_type::general, 1},
  };
  for (const auto& c : cases) {
    double t0 = c.geom->FirstParameter(), t1 = c.geom->LastParameter();
    const FRPosition start = FromOcct(c.geom->Value(t0)), end = FromOcct(c.geom->Value(t1));
    FRPosition middle = FromOcct(c.geom->Value((t0 + t1) / 2));
    bool changed;
    const CurveState exact = ExactCurve(c.geom, t0, t1, changed);
    EXPECT_EQ(exact.type, c.type) << c.what;
    EXPECT_EQ(changed, c.type != mil_curve_type::general) << c.what;
    EXPECT_NEAR(t1 - t0, c.sweep, 1e-6) << c.what;
    EXPECT_EQ(FromOcct(exact.geom->Value(t0)), start) << c.what;
    EXPECT_EQ(FromOcct(exact.geom->Value(t1)), end) << c.what;
    EXPECT_TRUE(FreeCurve(exact).TestPointOnCurve(middle, 0)) << c.what;
  }
}

TEST(ExactForm, RangesOfClosedCurvesComeIntoTheFirstPeriod) {
  const double turn = 2 * FR_PI;
  const Handle(Geom_Circle) circle = new Geom_Circle(gp_Ax2(), 7);
  double t0 = turn, t1 = turn + 4;
  bool changed;
  ExactCurve(circle, t0, t1, changed);
  EXPECT_TRUE(changed);
  EXPECT_NEAR(t0, 0, 1e-12);
  EXPECT_NEAR(t1, 4, 1e-12);

  t0 = 1, t1 = 1 + turn;
  const CurveState closed = ExactCurve(circle, t0, t1, changed);
  EXPECT_EQ(t0, 0) << "a whole circle starts at its vertex";
  EXPECT_EQ(FromOcct(closed.geom->Value(0)), FromOcct(circle->Value(1)));
}

TEST(ExactForm, SplinesWhoseEndsMeetAreClosed) {
  TColgp_Array1OfPnt poles(1, 4);
  const gp_Pnt petal[] = {{0, 0, 0}, {9, 0, 0}, {0, 9, 0}, {0, 0, 0}};
  for (int i = 0; i < 4; ++i) poles(i + 1) = petal[i];
  TColStd_Array1OfReal knots(1, 2);
  TColStd_Array1OfInteger times(1, 2);
  knots(1) = 0, knots(2) = 1, times.Init(4);
  const Handle(Geom_BSplineCurve) one = new Geom_BSplineCurve(poles, knots, times, 3);
  const Handle(Geom_BSplineCurve) split = Handle(Geom_BSplineCurve)::DownCast(one->Copy());
  split->InsertKnot(0.4);
  for (const Handle(Geom_Curve) & geom : {one, split}) {
    double t0 = 0, t1 = 1;
    bool changed;
    const CurveState closed = ExactCurve(geom, t0, t1, changed);
    EXPECT_FALSE(changed);
    EXPECT_EQ(Period(closed.geom), 1);
    for (double t : {0.1, 0.5, 0.9}) EXPECT_EQ(FromOcct(closed.geom->Value(t + 1)), FromOcct(geom->Value(t))) << t;
  }
}
