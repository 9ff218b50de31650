#include <GeomConvert.hxx>
#include <GeomConvert_ApproxCurve.hxx>
#include <GeomConvert_ApproxSurface.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Line.hxx>
#include <Geom_Parabola.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <TColgp_Array1OfPnt.hxx>

#include "modeler/records/occt_values.h"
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
      {"short elliptic arc", AsSpline(ellipse, 1, 1.3), mil_curve_type::ellipse, 0.3},
      {"ellipse", AsSpline(ellipse, 0, turn), mil_curve_type::ellipse, turn},
      {"approximated ellipse", Approximated(ellipse, 0, turn), mil_curve_type::ellipse, turn},
      {"parabola", AsSpline(parabola, -5, 5), mil_curve_type::general, 10},
      {"short piece of a free form", Approximated(parabola, 1, 1.5), mil_curve_type::general, 0.5},
      {"piece of a free form that hardly bends", AsSpline(parabola, 50, 50.12), mil_curve_type::general, 0.12},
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

namespace {

struct Range {
  double u0, u1, v0, v1;
};

Handle(Geom_Surface) AsSpline(const Handle(Geom_Surface) & geom, const Range& r) {
  return GeomConvert::SurfaceToBSplineSurface(new Geom_RectangularTrimmedSurface(geom, r.u0, r.u1, r.v0, r.v1));
}
Handle(Geom_Surface) Approximated(const Handle(Geom_Surface) & geom, const Range& r) {
  const Handle(Geom_Surface) patch = new Geom_RectangularTrimmedSurface(geom, r.u0, r.u1, r.v0, r.v1);
  return GeomConvert_ApproxSurface(patch, 1e-7, GeomAbs_C1, GeomAbs_C1, 9, 9, 100, 0).Surface();
}

}  // namespace

TEST(ExactForm, SplineSurfacesBecomeWhatTheyAre) {
  const gp_Ax3 frame(gp_Pnt(3, -2, 5), gp_Dir(1, 2, 2), gp_Dir(2, -2, 1));
  gp_Ax3 inwards = frame;
  inwards.YReverse();
  const struct {
    const char* what;
    Handle(Geom_Surface) geom;
    Range part;
    mil_surf_type type;
  } cases[] = {
      {"plane", new Geom_Plane(frame), {-3, 9, 1, 4}, mil_surf_type::plane},
      {"quarter cylinder", new Geom_CylindricalSurface(frame, 7), {1, 2.5, 1, 40}, mil_surf_type::cone},
      {"fillet strip", new Geom_CylindricalSurface(inwards, 2), {1, 1.2, 0, 100}, mil_surf_type::cone},
      {"bore", new Geom_CylindricalSurface(inwards, 7), {0, 2 * FR_PI, 1, 40}, mil_surf_type::cone},
      {"bore in metres", new Geom_CylindricalSurface(inwards, 2e-4), {0, 2 * FR_PI, 0, 5e-4}, mil_surf_type::cone},
      {"cone", new Geom_ConicalSurface(frame, 0.5, 4), {2, 3, -3, 8}, mil_surf_type::cone},
      {"pointed cone", new Geom_ConicalSurface(inwards, 0.5, 0), {0, 2 * FR_PI, 0, 8}, mil_surf_type::cone},
      {"drafted corner", new Geom_ConicalSurface(frame, 0.0175, 3), {1, 2.6, 0, 20}, mil_surf_type::cone},
      {"sphere corner", new Geom_SphericalSurface(inwards, 3), {0, FR_PI_by_2, 0, FR_PI_by_2}, mil_surf_type::sphere},
      {"whole sphere",
       new Geom_SphericalSurface(frame, 3),
       {0, 2 * FR_PI, -FR_PI_by_2, FR_PI_by_2},
       mil_surf_type::sphere},
      {"torus patch", new Geom_ToroidalSurface(frame, 10, 2), {1, 2, 2, 3.5}, mil_surf_type::torus},
      {"whole torus", new Geom_ToroidalSurface(inwards, 10, 2), {0, 2 * FR_PI, 0, 2 * FR_PI}, mil_surf_type::torus},
  };
  for (const auto& c : cases) {
    for (const bool rational : {true, false}) {
      const Handle(Geom_Surface) spline = rational ? AsSpline(c.geom, c.part) : Approximated(c.geom, c.part);
      double bounds[4];
      spline->Bounds(bounds[0], bounds[1], bounds[2], bounds[3]);
      bool changed;
      const MOD_SURFACE found = FreeSurface(ExactSurface(spline, bounds, changed)), source = Surface(c.geom);
      ASSERT_EQ(found.type(), c.type) << c.what << rational;
      EXPECT_TRUE(changed && found.data()->fit != SplineFit::none) << c.what;
      const FRPosition inner = FromOcct(c.geom->Value(c.part.u0 + 0.3, c.part.v0 + 0.3));
      EXPECT_EQ(found.EvalNormalAtPos(inner), source.EvalNormalAtPos(inner)) << c.what << rational;

      FRPosition root, wantedRoot;
      FRUnitVector axis, wantedAxis;
      double a = 0, b = 0, wantedA = 0, wantedB = 0;
      if (c.type == mil_surf_type::cone) {
        found.get_cyl_params(root, a, b, axis);
        source.get_cyl_params(wantedRoot, wantedA, wantedB, wantedAxis);
        EXPECT_TRUE(IdenticalAxis(root, axis, wantedRoot, wantedAxis, FR_SPLINE_POS_TOL)) << c.what << rational;
        EXPECT_NEAR(b, wantedB, FR_RESANG) << c.what << rational;
      } else if (c.type == mil_surf_type::torus) {
        found.get_torus_params(root, a, b, axis);
        source.get_torus_params(wantedRoot, wantedA, wantedB, wantedAxis);
        EXPECT_NEAR(a, wantedA, FR_SPLINE_POS_TOL) << c.what << rational;
        EXPECT_NEAR(b, wantedB, FR_SPLINE_POS_TOL) << c.what << rational;
      } else if (c.type == mil_surf_type::sphere) {
        found.get_sphere_params(root, a);
        EXPECT_NEAR(a, 3, FR_SPLINE_POS_TOL) << c.what << rational;
      }
    }
  }
}

TEST(ExactForm, TranslatedSplinesAreTakenAtTheirWordWhenTheyTurn) {
  const Handle(Geom_Surface) wall = new Geom_CylindricalSurface(gp_Ax3(), 7);
  const struct {
    const char* what;
    Handle(Geom_Surface) geom;
    Range part;
    mil_surf_type type;
  } cases[] = {{"half a bore", wall, {0, FR_PI, 0, 20}, mil_surf_type::cone},
               {"half a drill point", new Geom_ConicalSurface(gp_Ax3(), 1, 0), {0, FR_PI, 0, 8}, mil_surf_type::cone},
               {"a shallow arch", wall, {0, 0.4, 0, 20}, mil_surf_type::general}};
  for (const auto& c : cases) {
    // A bulge along it, as polynomial pieces leave one.
    const Handle(Geom_BSplineSurface) spline = Handle(Geom_BSplineSurface)::DownCast(Approximated(c.geom, c.part));
    const gp_Pnt pole = spline->Pole(2, 2);
    spline->SetPole(2, 2, pole.Translated(gp_Vec(1e-4, 0, 0)));
    double bounds[4];
    spline->Bounds(bounds[0], bounds[1], bounds[2], bounds[3]);
    bool changed;
    EXPECT_EQ(FreeSurface(ExactSurface(spline, bounds, changed)).type(), c.type) << c.what;
  }
}

TEST(ExactForm, SmallPiecesDontPassForSimplerSurfaces) {
  const gp_Ax3 frame(gp_Pnt(3, -2, 5), gp_Dir(1, 2, 2));
  const struct {
    const char* passesFor;
    Handle(Geom_Surface) geom;
    Range part;
  } cases[] = {{"plane", new Geom_CylindricalSurface(frame, 4), {1, 1.001, 0, 0.02}},
               {"cylinder", new Geom_ConicalSurface(frame, FR_PI / 4, 4), {1, 1.01, 0, 0.1}}};
  for (const auto& c : cases) {
    const Handle(Geom_Surface) spline = AsSpline(c.geom, c.part);
    double bounds[4];
    spline->Bounds(bounds[0], bounds[1], bounds[2], bounds[3]);
    bool changed;
    const MOD_SURFACE found = FreeSurface(ExactSurface(spline, bounds, changed));
    EXPECT_EQ(found.data()->geom->DynamicType(), c.geom->DynamicType()) << c.passesFor;
    EXPECT_EQ(found.data()->fit, SplineFit::exact) << c.passesFor;
  }
}

TEST(ExactForm, SweptAndRevolvedSurfacesBecomeWhatTheyAre) {
  const gp_Ax2 frame(gp_Pnt(3, -2, 5), gp::DZ());
  const gp_Ax1 axis(gp_Pnt(3, -2, 0), gp::DZ());
  const Handle(Geom_Curve) line = new Geom_Line(gp_Pnt(8, 1, 1), gp::DZ()),
                           slanted = new Geom_Line(gp_Pnt(8, -2, 1), gp_Dir(1, 0, 3));
  const Handle(Geom_Curve) circle = new Geom_Circle(frame, 4),
                           ring = new Geom_Circle(gp_Ax2(gp_Pnt(13, -2, 5), gp::DY()), 4);
  const Handle(Geom_Curve) ellipse = new Geom_Ellipse(frame, 5, 4);
  const struct {
    const char* what;
    Handle(Geom_Surface) geom;
    mil_surf_type type;
  } cases[] = {
      {"swept line", new Geom_SurfaceOfLinearExtrusion(slanted, gp::DY()), mil_surf_type::plane},
      {"swept circle", new Geom_SurfaceOfLinearExtrusion(circle, gp::DZ()), mil_surf_type::cone},
      {"swept spline circle", new Geom_SurfaceOfLinearExtrusion(AsSpline(circle, 0, 6), gp::DZ()), mil_surf_type::cone},
      {"swept ellipse", new Geom_SurfaceOfLinearExtrusion(ellipse, gp::DZ()), mil_surf_type::general},
      {"line turned about a parallel", new Geom_SurfaceOfRevolution(line, axis), mil_surf_type::cone},
      {"slanted line turned", new Geom_SurfaceOfRevolution(slanted, axis), mil_surf_type::cone},
      {"circle turned", new Geom_SurfaceOfRevolution(ring, axis), mil_surf_type::torus},
      {"ellipse turned", new Geom_SurfaceOfRevolution(ellipse, gp::OX()), mil_surf_type::general},
      {"cone beyond its apex", new Geom_ConicalSurface(gp_Ax3(frame), -0.5, 0.2), mil_surf_type::cone},
  };
  for (const auto& c : cases) {
    const double bounds[] = {0, 5, 0, 5};
    bool changed;
    const MOD_SURFACE found = FreeSurface(ExactSurface(c.geom, bounds, changed));
    EXPECT_EQ(found.type(), c.type) << c.what;
    EXPECT_EQ(changed, c.type != mil_surf_type::general) << c.what;
    EXPECT_EQ(found.data()->fit, SplineFit::none) << c.what;
    const FRPosition inner = FromOcct(c.geom->Value(2, 3));
    EXPECT_EQ(found.GetClosestPoint(inner), inner) << c.what;
    gp_Pnt point;
    gp_Vec du, dv;
    c.geom->D1(2, 3, point, du, dv);
    EXPECT_EQ(found.EvalNormalAtPos(inner), normalise(FromOcct(du ^ dv))) << c.what;
  }
}

TEST(ExactForm, TubesWrittenAsSplinesAreClosed) {
  const Handle(Geom_Curve) ellipse = new Geom_Ellipse(gp_Ax2(), 5, 4);
  const Handle(Geom_Surface) tube = new Geom_SurfaceOfLinearExtrusion(ellipse, gp_Dir(1, 0, 2));
  Handle(Geom_BSplineSurface) spline = Handle(Geom_BSplineSurface)::DownCast(AsSpline(tube, {0, 2 * FR_PI, 0, 9}));
  spline->SetUNotPeriodic();
  double bounds[4];
  spline->Bounds(bounds[0], bounds[1], bounds[2], bounds[3]);
  bool changed;
  const SurfaceState closed = ExactSurface(spline, bounds, changed);
  EXPECT_FALSE(changed);
  const double period = PeriodU(closed.geom);
  EXPECT_NEAR(period, bounds[1] - bounds[0], 1e-12);
  EXPECT_EQ(PeriodV(closed.geom), 0);
  EXPECT_EQ(FromOcct(closed.geom->Value(1 + period, 4)), FromOcct(spline->Value(1, 4)));
}
