#include <GeomConvert.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_BezierCurve.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <TColgp_Array1OfPnt.hxx>
#include <TColgp_Array2OfPnt.hxx>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/quick_surface.h"
#include "modeler/records/occt_values.h"
#include "tests/modeler/geometry.h"

namespace {

gp_Ax3 LeftHanded(gp_Ax3 frame) {
  frame.YReverse();
  return frame;
}

struct Named {
  const char* what;
  MOD_SURFACE surface;
};

/// One of each kind, tilted and off the origin.
std::vector<Named> EveryKind() {
  const gp_Ax3 frame(gp_Pnt(3, -2, 5), gp_Dir(1, 2, 2), gp_Dir(2, -2, 1));
  TColgp_Array1OfPnt poles(1, 4);
  const gp_Pnt meridian[] = {{5, 0, 0}, {9, 0, 3}, {2, 0, 6}, {6, 0, 10}};
  for (int i = 0; i < 4; ++i) poles(i + 1) = meridian[i];
  const Handle(Geom_BezierCurve) wave = new Geom_BezierCurve(poles);
  const Handle(Geom_Surface) torus = new Geom_ToroidalSurface(frame, 7, 2);
  const Handle(Geom_Surface) patch = new Geom_RectangularTrimmedSurface(torus, 0.5, 2.5, 1., 4.);
  return {
      {"plane", Surface(new Geom_Plane(frame))},
      {"cylinder", Surface(new Geom_CylindricalSurface(frame, 4))},
      {"left-handed cylinder", Surface(new Geom_CylindricalSurface(LeftHanded(frame), 4))},
      {"widening cone", Surface(new Geom_ConicalSurface(frame, 0.4, 3))},
      {"narrowing cone", Surface(new Geom_ConicalSurface(frame, -0.4, 3))},
      {"sphere", Surface(new Geom_SphericalSurface(frame, 6))},
      {"torus", Surface(torus)},
      {"extrusion", Surface(new Geom_SurfaceOfLinearExtrusion(wave, gp_Dir(0, 1, 1)))},
      {"elliptic extrusion", Surface(new Geom_SurfaceOfLinearExtrusion(new Geom_Ellipse(gp_Ax2(), 5, 3), gp::DZ()))},
      {"revolution", Surface(new Geom_SurfaceOfRevolution(wave, gp::OZ()))},
      {"spline", Surface(GeomConvert::SurfaceToBSplineSurface(patch))},
  };
}

/// The inner part of the range, as large as a part.
std::vector<std::pair<double, double>> Grid(const MOD_SURFACE& surface) {
  FRParBox range;
  surface.getUVRange(range);
  const auto at = [](const FRInterval& run, double part) {
    const double low = std::max(run.low(), -5.), high = std::min(run.high(), 10.);
    return low + (high - low) * part;
  };
  std::vector<std::pair<double, double>> grid;
  for (double s : {0.05, 0.3, 0.61, 0.98})
    for (double t : {0.05, 0.4, 0.77, 0.98}) grid.push_back({at(range.u_range(), s), at(range.v_range(), t)});
  return grid;
}

}  // namespace

TEST(Surfaces, ParametersLeadBackFromPointsOffTheSurface) {
  for (const auto& [what, surface] : EveryKind()) {
    for (const auto& [u, v] : Grid(surface)) {
      FRPosition on;
      FRUnitVector normal;
      ASSERT_EQ(surface.EvalAtUVParam(u, v, on, normal), 1) << what;
      for (double height : {0., 0.1, -0.1}) {
        double s = 99, t = 99;
        ASSERT_EQ(surface.param(on + normal * height, s, t), 1) << what;
        EXPECT_NEAR(s, u, 1e-7) << what << " " << u << " " << v << " " << height;
        EXPECT_NEAR(t, v, 1e-7) << what << " " << u << " " << v << " " << height;
      }
    }
  }
}

TEST(Surfaces, DerivativesFormAGrid) {
  for (const auto& [what, surface] : EveryKind()) {
    const auto [u, v] = Grid(surface)[6];
    const double h = 1e-4;
    const auto at = [&surface = surface](double s, double t) {
      FRPosition p;
      surface.eval_UVparam(s, t, &p);
      return p - FRPosition();
    };
    FRPosition p;
    FRVector d[9];
    double flat[30];
    ASSERT_EQ(surface.Evaluate(u, v, 2, 2, p, d), 1) << what;
    EXPECT_EQ(surface.Evaluate(u, v, 2, 1000000, p, d), 0) << what;
    ASSERT_EQ(surface.evaluate(u, v, 2, 2, nullptr, flat, nullptr), 1) << what;
    EXPECT_EQ(FRPosition(flat), p) << what;
    const FRVector differences[] = {
        (at(u + h, v) - at(u - h, v)) / (2 * h),
        (at(u + h, v) + at(u - h, v) - 2 * at(u, v)) / (h * h),
        (at(u, v + h) - at(u, v - h)) / (2 * h),
        (at(u + h, v + h) - at(u + h, v - h) - at(u - h, v + h) + at(u - h, v - h)) / (4 * h * h),
        (at(u, v + h) + at(u, v - h) - 2 * at(u, v)) / (h * h),
    };
    const int places[] = {1, 2, 3, 4, 6};
    for (int i = 0; i < 5; ++i) {
      EXPECT_LT((d[places[i]] - differences[i]).len(), 1e-4) << what << " " << places[i];
      EXPECT_LT((FRVector(flat + 3 * places[i]) - d[places[i]]).len(), 1e-12) << what << " " << places[i];
    }
  }
}

TEST(Surfaces, CurvatureIsPositiveWhereTheyBendAwayFromTheNormal) {
  const gp_Ax3 frame, left = LeftHanded(frame);
  const double quarter = std::sqrt(0.5);
  const struct {
    const char* what;
    Handle(Geom_Surface) geom;
    double v, along, around;  // along v, and around the axis
  } cases[] = {
      {"plane", new Geom_Plane(frame), 3, 0, 0},
      {"sphere", new Geom_SphericalSurface(frame, 4), 0.3, 0.25, 0.25},
      {"sphere from inside", new Geom_SphericalSurface(left, 4), 0.3, -0.25, -0.25},
      {"cylinder", new Geom_CylindricalSurface(frame, 4), 3, 0, 0.25},
      {"bore", new Geom_CylindricalSurface(left, 4), 3, 0, -0.25},
      {"torus outside", new Geom_ToroidalSurface(frame, 8, 2), 0, 0.5, 0.1},
      {"torus inside", new Geom_ToroidalSurface(frame, 8, 2), FR_PI, 0.5, -1. / 6},
      {"torus from inside", new Geom_ToroidalSurface(left, 8, 2), 0, -0.5, -0.1},
      {"cone", new Geom_ConicalSurface(frame, FR_PI / 4, 2), 0, 0, quarter / 2},
  };
  for (const auto& c : cases) {
    const MOD_SURFACE surface = Surface(c.geom);
    FRUnitVector du, dv, normal, direction[2];
    double k[2];
    ASSERT_EQ(surface.eval_UVparam_deriv(1, c.v, nullptr, &du, &dv, nullptr), 1) << c.what;
    ASSERT_EQ(surface.EvalAtUVParam(1, c.v, direction[0], k[0], direction[1], k[1], normal), 1) << c.what;
    EXPECT_EQ(FRVector(normal), du * dv) << c.what;
    EXPECT_TRUE(perpendicular(direction[0], direction[1]) && perpendicular(direction[0], normal)) << c.what;
    const int along = std::fabs(direction[0] % dv) > 0.5 ? 0 : 1;
    EXPECT_NEAR(k[along], c.along, 1e-12) << c.what;
    EXPECT_NEAR(k[1 - along], c.around, 1e-12) << c.what;
  }
}

TEST(Surfaces, HaveNormalsAndCurvaturesAtPolesAndCollapsedSides) {
  TColgp_Array2OfPnt poles(1, 3, 1, 3);
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j) poles(i + 1, j + 1) = gp_Pnt(i * j, j, 0.2 * i * j);  // v = 0 is one point
  TColStd_Array1OfReal knots(1, 2);
  TColStd_Array1OfInteger ends(1, 2);
  knots(1) = 0, knots(2) = 1;
  ends.Init(3);
  const Handle(Geom_Surface) patch = new Geom_BSplineSurface(poles, knots, knots, ends, ends, 2, 2);
  const struct {
    const char* what;
    MOD_SURFACE surface;
    double v;
  } cases[] = {
      {"sphere", Surface(new Geom_SphericalSurface(gp_Ax3(), 5)), FR_PI_by_2},
      {"cone", Surface(new Geom_ConicalSurface(gp_Ax3(), 0.5, 0)), 0},
      {"three-sided patch", Surface(patch), 0},
  };
  for (const auto& c : cases) {
    FRPosition p;
    FRUnitVector at, near, direction[2];
    double k[2] = {std::nan(""), std::nan("")};
    ASSERT_EQ(c.surface.EvalAtUVParam(0.5, c.v, p, at), 1) << c.what;
    c.surface.EvalAtUVParam(0.5, c.v + (c.v > 0 ? -1e-5 : 1e-5), p, near);
    EXPECT_EQ(at.len() > 0.5 && at == near, true) << c.what;
    ASSERT_EQ(c.surface.EvalAtUVParam(0.5, c.v, direction[0], k[0], direction[1], k[1], near), 1) << c.what;
    EXPECT_TRUE(std::isfinite(k[0]) && std::isfinite(k[1]) && direction[0].len() > 0.5) << c.what;
  }
  FRUnitVector direction, normal;
  double k1, k2;
  cases[0].surface.EvalAtUVParam(0, FR_PI_by_2, direction, k1, direction, k2, normal);
  EXPECT_NEAR(k1, 0.2, 1e-9);
  EXPECT_EQ(normal, FRZAxis);
}

TEST(Surfaces, NearestPointBehindAnApexIsTheApex) {
  const MOD_SURFACE cone = Surface(new Geom_ConicalSurface(gp_Ax3(), 0.5, 0));
  EXPECT_EQ(cone.GetClosestPoint({0.1, 0, -7}), FRPosition());
}

TEST(Surfaces, NearestPointOfAWavySplineIsTheGlobalOne) {
  TColgp_Array2OfPnt poles(1, 8, 1, 7);
  for (int i = 0; i < 8; ++i)
    for (int j = 0; j < 7; ++j) poles(i + 1, j + 1) = gp_Pnt(2 * i, 2 * j, 4 * std::sin(1.7 * i + j * j));
  TColStd_Array1OfReal knotsU(1, 6), knotsV(1, 5);
  TColStd_Array1OfInteger timesU(1, 6), timesV(1, 5);
  timesU.Init(1), timesV.Init(1);
  for (int i = 1; i <= 6; ++i) knotsU(i) = i * i;
  for (int i = 1; i <= 5; ++i) knotsV(i) = i;
  timesU(1) = timesU(6) = timesV(1) = timesV(5) = 4;
  const Handle(Geom_Surface) wavy = new Geom_BSplineSurface(poles, knotsU, knotsV, timesU, timesV, 3, 3);
  const MOD_SURFACE surface = Surface(wavy);
  std::vector<FRPosition> cloud;
  for (int i = 0; i <= 200; ++i)
    for (int j = 0; j <= 200; ++j) cloud.push_back(FromOcct(wavy->Value(1 + 35 * i / 200., 1 + 4 * j / 200.)));
  for (int k = 0; k < 200; ++k) {
    const FRPosition p(k * 7 % 17 - 1, k * 11 % 15 - 1, k * 5 % 9 - 4);
    double least = 1e9;
    for (const FRPosition& on : cloud) least = std::min(least, p.distance(on));
    EXPECT_LT(surface.GetClosestPoint(p).distance(p), least + 1e-9) << k;
  }
}

TEST(Surfaces, ConstantParameterCurvesKeepTheirKindAndParameter) {
  for (const auto& [what, surface] : EveryKind()) {
    const auto [u, v] = Grid(surface)[6];
    for (const auto kind : {MIL_PARAM_ENUM::constantU, MIL_PARAM_ENUM::constantV}) {
      const bool constantU = kind == MIL_PARAM_ENUM::constantU;
      const MOD_CURVE iso = surface.getConstParamCurve(kind, constantU ? u : v);
      FRPosition on, wanted;
      ASSERT_EQ(iso.eval_position(constantU ? v : u, on), 1) << what;
      surface.eval_UVparam(u, v, &wanted);
      EXPECT_EQ(on, wanted) << what;
    }
  }
  const MOD_SURFACE torus = Surface(new Geom_ToroidalSurface(LeftHanded(gp_Ax3()), 8, 2));
  const MOD_CURVE ring = torus.getConstParamCurve(MIL_PARAM_ENUM::constantV, 1);
  FRPosition centre;
  FRUnitVector axis, normal;
  double major, minor, radius;
  ASSERT_EQ(torus.get_torus_params(centre, major, minor, axis), 1);
  ASSERT_EQ(ring.getCircleParams(centre, normal, radius), 1);
  EXPECT_EQ(axis, normal);
  const MOD_SURFACE ball = Surface(new Geom_SphericalSurface(gp_Ax3(), 5));
  EXPECT_EQ(ball.getConstParamCurve(MIL_PARAM_ENUM::constantV, FR_PI_by_2).data(), nullptr) << "a pole is no curve";
}

TEST(Surfaces, ConesWidenAlongTheirAxis) {
  for (double angle : {0.4, -0.4}) {
    const MOD_SURFACE cone = Surface(new Geom_ConicalSurface(gp_Ax3(), angle, 3));
    FRPosition root;
    FRUnitVector axis;
    double radius, halfAngle;
    ASSERT_EQ(cone.get_cyl_params(root, radius, halfAngle, axis), 1);
    EXPECT_EQ(axis.z() > 0, angle > 0);
    EXPECT_DOUBLE_EQ(halfAngle, 0.4);
    EXPECT_DOUBLE_EQ(radius, 3);
    FRParBox range;
    cone.getUVRange(range);
    const double tip = angle > 0 ? range.v_range().low() : range.v_range().high();
    FRPosition apex;
    cone.eval_UVparam(0, tip, &apex);
    EXPECT_TRUE(apex.is_on_line(axis, root)) << "the half beyond the apex is no part of it";
  }
}

TEST(Geometry, QuickFormsAreTheSameSurface) {
  const Handle(Geom_BSplineSurface) closed =
      GeomConvert::SurfaceToBSplineSurface(new Geom_ToroidalSurface(gp_Ax3(), 10, 2));
  closed->SetUPeriodic();
  closed->SetVPeriodic();
  closed->SetVKnot(1, 4e-16);  // as in files: the turn's end comes back to just before its start
  const Handle(Geom_BSplineSurface) open = GeomConvert::SurfaceToBSplineSurface(Hill());
  open->InsertUKnot(0.3, 2, 1e-9);
  const Handle(Geom_Surface) vase =
      new Geom_SurfaceOfRevolution(open->UIso(0.4), gp_Ax1(gp_Pnt(-5, 1, 2), gp_Dir(1, 2, 3)));
  for (const Handle(Geom_Surface) & usual : {Handle(Geom_Surface)(closed), Handle(Geom_Surface)(open), vase}) {
    const Handle(Geom_Surface) quick = Quick(usual);
    ASSERT_NE(quick, usual);
    double u0, u1, v0, v1;
    usual->Bounds(u0, u1, v0, v1);
    for (int i = -3; i <= 23; ++i)
      for (int j = -3; j <= 23; ++j) {
        const double u = u0 + (u1 - u0) * i / 20, v = v0 + (v1 - v0) * j / 20;
        gp_Pnt p, q;
        gp_Vec a[5], b[5];
        const auto distance = [&](int derivatives) {
          double sum = p.Distance(q);
          for (int k = 0; k < derivatives; ++k) sum += (a[k] - b[k]).Magnitude();
          return sum;
        };
        usual->D0(u, v, p);
        quick->D0(u, v, q);
        EXPECT_LT(distance(0), 1e-9) << u << " " << v;
        usual->D1(u, v, p, a[0], a[1]);
        quick->D1(u, v, q, b[0], b[1]);
        EXPECT_LT(distance(2), 1e-9) << u << " " << v;
        const double off = 0.01;  // at the knots themselves these jump
        usual->D2(u + off, v + off, p, a[0], a[1], a[2], a[3], a[4]);
        quick->D2(u + off, v + off, q, b[0], b[1], b[2], b[3], b[4]);
        EXPECT_LT(distance(5), 1e-7) << u << " " << v;
      }
  }
}
