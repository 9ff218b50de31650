/*
 * Checks the curvature figures that FRSurfaceUtil derives at one point of a surface against values
 * worked out by hand. Each test first fills an FRSurfParam through GetSurfaceParam, saying how
 * many derivatives to evaluate, and the later calls take that record instead of the surface. The
 * last test passes such a record on to FRCoedgeParam, which relates a tangent to the parameter
 * directions.
 */
#include <gtest/gtest.h>

#include <Geom_BezierSurface.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>

#include "fr/topology.h"
#include "tests/modeler/geometry.h"

namespace {

/// z = x^2 / 2 - y^2 / 4, with parameter lines that cross at 45 degrees and neither follow x
/// nor y: at the origin it bends by 1 along x and by -1/2 along y.
Handle(Geom_Surface) SkewSaddle() {
  TColgp_Array2OfPnt poles(1, 3, 1, 3);
  // x = s, y = s + t for s and t from -1 to 1; the poles are the blossom of z.
  const double ends[3][2] = {{-1, -1}, {-1, 1}, {1, 1}};
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j < 3; ++j) {
      const double *s = ends[i], *t = ends[j];
      const double meanS = (s[0] + s[1]) / 2, meanT = (t[0] + t[1]) / 2;
      // The blossom of (s + t)^2 has the product of both ends for each square and twice the
      // product of the means for the mixed term. For i = j = 0 that is 1 + 2 + 1 = 4, so the pole
      // is (-1, -2, 1/2 - 4/4) = (-1, -2, -0.5), a point of the saddle, as a corner pole must be.
      const double square = s[0] * s[1] + 2 * meanS * meanT + t[0] * t[1];
      poles(i + 1, j + 1) = gp_Pnt(meanS, meanS + meanT, s[0] * s[1] / 2 - square / 4);
    }
  }
  return new Geom_BezierSurface(poles);
}

TEST(Curvature, StandsOnItsOwnDirection) {
  const gp_Ax3 frame;
  // The cone has radius 2 at v = 0 and its normal slopes by 45 degrees, which leaves cos(45) / 2
  // around it. The torus has a circle of 10 + 2 = 12 outside and 10 - 2 = 8 inside, where the
  // circle bends towards the normal and so counts as positive. The saddle's middle, (0.5, 0.5), is
  // s = t = 0, the origin.
  const struct {
    const char* what;
    Handle(Geom_Surface) surface;
    double u, v;
    FRVector axis1;
    double crvt1;
    FRVector axis2;
    double crvt2;
  } cases[] = {
      // All normals point outwards, so that round surfaces bend away from them.
      {"plane", new Geom_Plane(frame), 1, 2, {1, 0, 0}, 0, {0, 1, 0}, 0},
      {"cylinder", new Geom_CylindricalSurface(frame, 4), 0, 3, {0, 1, 0}, -0.25, {0, 0, 1}, 0},
      {"cone", new Geom_ConicalSurface(frame, FR_PI / 4, 2), 0, 0, {0, 1, 0}, -std::sqrt(0.5) / 2, {1, 0, 1}, 0},
      {"sphere", new Geom_SphericalSurface(frame, 5), 0, 0, {0, 1, 0}, -0.2, {0, 0, 1}, -0.2},
      {"torus, outer side", new Geom_ToroidalSurface(frame, 10, 2), 0, 0, {0, 1, 0}, -1. / 12, {0, 0, 1}, -0.5},
      {"torus, inner side", new Geom_ToroidalSurface(frame, 10, 2), 0, FR_PI, {0, 1, 0}, 1. / 8, {0, 0, 1}, -0.5},
      {"spline", SkewSaddle(), 0.5, 0.5, {1, 0, 0}, 1, {0, 1, 0}, -0.5},
  };
  for (const auto& c : cases) {
    FRSurfParam at;
    FRSurfPrinCrvts crvts;
    FRSurfaceUtil::GetSurfaceParam(Surface(c.surface), 2, {c.u, c.v}, &at);
    FRSurfaceUtil::GetPrincipalCrvts(at, &crvts);
    EXPECT_TRUE(parallel(crvts.prin_axis1(), c.axis1)) << c.what;
    EXPECT_TRUE(parallel(crvts.prin_axis2(), c.axis2)) << c.what;
    EXPECT_NEAR(crvts.prin_crvt1(), c.crvt1, 1e-9) << c.what;
    EXPECT_NEAR(crvts.prin_crvt2(), c.crvt2, 1e-9) << c.what;
    // The product and the mean catch a wrong sign: the inner side of the torus gives -1/16 and
    // -3/16.
    EXPECT_NEAR(FRSurfaceUtil::GetGaussianCrvt(at), c.crvt1 * c.crvt2, 1e-9) << c.what;
    EXPECT_NEAR(FRSurfaceUtil::GetMeanCrvt(at), (c.crvt1 + c.crvt2) / 2, 1e-9) << c.what;
  }
}

TEST(Curvature, OfParameterLinesIsSignedAgainstTheirOwnNormal) {
  // Away from the equator a parallel bends more than the sphere does.
  FRSurfParam at;
  FRSurfParamCrvts lines;
  // At 60 degrees the parallel has radius 2 * cos(60) = 1 and so bends by 1, while the meridian is
  // a great circle and bends by 1/2.
  FRSurfaceUtil::GetSurfaceParam(Surface(new Geom_SphericalSurface(gp_Ax3(), 2)), 2, {0.3, FR_PI / 3}, &at);
  FRSurfaceUtil::GetParamCrvts(at, &lines);
  EXPECT_NEAR(lines.u_param_crvt(), -1, 1e-9);
  EXPECT_NEAR(lines.v_param_crvt(), -0.5, 1e-9);
}

TEST(Curvature, StaysUnknownWithoutSecondDerivativesAndAtPoles) {
  const MOD_SURFACE sphere = Surface(new Geom_SphericalSurface(gp_Ax3(), 2));
  // One derivative is too few for curvature, and at the pole the derivative along u vanishes. The
  // principal value is then -1 and the mean 0; radius 2 keeps the sphere's true value, -0.5, apart
  // from that -1.
  const struct {
    int num_derivs;
    double v;
  } cases[] = {{1, 0}, {2, FR_PI / 2}};
  for (const auto& c : cases) {
    FRSurfParam at;
    FRSurfPrinCrvts crvts;
    FRSurfaceUtil::GetSurfaceParam(sphere, c.num_derivs, {0, c.v}, &at);
    FRSurfaceUtil::GetPrincipalCrvts(at, &crvts);
    EXPECT_EQ(crvts.prin_crvt1(), -1) << c.v;
    EXPECT_EQ(FRSurfaceUtil::GetMeanCrvt(at), 0) << c.v;
  }
}

TEST(CoedgeParam, TellsTheParameterDirectionThatTheCoedgeFollows) {
  // The larger component decides, 1 for u and 2 for v, with the sign of that component. The last
  // case is a tie, which goes to v.
  const struct {
    FRUnitVector tangent;
    int direction;
  } cases[] = {{{1, 0, 0}, 1}, {{-2, 1, 0}, -1}, {{1, 2, 0}, 2}, {{1, -1, 0}, -2}};
  FRSurfParam plane;
  FRSurfaceUtil::GetSurfaceParam(Surface(new Geom_Plane(gp_Ax3())), 2, {0, 0}, &plane);
  for (const auto& c : cases) {
    const FRCoedgeParam at({0, {}, c.tangent}, plane);
    EXPECT_EQ(at.GetParametricUV(), c.direction);
    EXPECT_EQ(at.AlongUVDeriv(), std::abs(c.direction) == 1 ? FRXAxis : FRYAxis);
  }
}

}  // namespace
