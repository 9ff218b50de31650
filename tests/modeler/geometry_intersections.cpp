#include <Geom_BezierCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <TColgp_Array1OfPnt.hxx>

#include "modeler/occt_values.h"
#include "tests/modeler/geometry.h"

namespace {

MOD_CURVE Segment(const FRPosition& from, const FRPosition& to) {
  return MIL_MODELER().CreateLineSegment(from, to, 0);
}
MOD_CURVE Arc(const FRPosition& centre, double radius, double low = 0, double high = 2 * FR_PI) {
  return Curve(new Geom_Circle(gp_Ax2(ToPnt(centre), gp::DZ()), radius), low, high);
}
MOD_CURVE Wave() {
  TColgp_Array1OfPnt poles(1, 5);
  const double heights[] = {-4, 16, -24, 16, -4};
  for (int i = 0; i < 5; ++i) poles(i + 1) = gp_Pnt(3 * i, heights[i], 0);
  return Curve(new Geom_BezierCurve(poles));
}
Handle(Geom_Surface) EllipticTube() {
  return new Geom_SurfaceOfLinearExtrusion(new Geom_Ellipse(gp_Ax2(), 5, 3), gp::DZ());
}

std::vector<FRPosition> Taken(int answer, int count, FRPosition* points) {
  EXPECT_EQ(answer, count > 0);
  EXPECT_EQ(points != nullptr, count > 0);
  const std::vector<FRPosition> taken(points, points + count);
  delete[] points;
  return taken;
}

}  // namespace

TEST(Intersections, CurvesMeetSurfacesWithinTheirLimits) {
  const gp_Ax3 frame;
  const Handle(Geom_Surface) plane = new Geom_Plane(frame), cylinder = new Geom_CylindricalSurface(frame, 5);
  const Handle(Geom_Surface) cone = new Geom_ConicalSurface(frame, FR_PI / 4, 0),
                             torus = new Geom_ToroidalSurface(frame, 10, 2);
  const Handle(Geom_Surface) sphere = new Geom_SphericalSurface(frame, 5), tube = EllipticTube();
  const double far = 1e5, tiny = 1e-7;
  const struct {
    const char* what;
    Handle(Geom_Surface) surface;
    MOD_CURVE curve;
    std::vector<FRPosition> points;
  } cases[] = {
      {"line through a plane", plane, Segment({1, 2, -3}, {1, 2, 5}), {{1, 2, 0}}},
      {"line that ends short of it", plane, Segment({1, 2, 0.1}, {1, 2, 5}), {}},
      {"line that ends on it", plane, Segment({1, 2, tiny}, {1, 2, 5}), {{1, 2, 0}}},
      {"line in it", plane, Segment({1, 2, 0}, {7, 2, 0}), {}},
      {"long line through a cylinder", cylinder, Segment({-far, 0, 1}, {far, 0, 1}), {{-5, 0, 1}, {5, 0, 1}}},
      {"line that touches it", cylinder, Segment({-8, 5 + tiny, 1}, {8, 5 + tiny, 1}), {{0, 5, 1}}},
      {"line that just cuts it", cylinder, Segment({-8, 5 - tiny, 1}, {8, 5 - tiny, 1}), {{0, 5, 1}}},
      {"line along its wall", cylinder, Segment({5, 0, 1}, {5, 0, 9}), {}},
      {"line through a cone", cone, Segment({-9, 0, 3}, {9, 0, 3}), {{-3, 0, 3}, {3, 0, 3}}},
      {"line behind its apex", cone, Segment({-9, 0, -3}, {9, 0, -3}), {}},
      {"line through a torus",
       torus,
       Segment({-far, 0, 0}, {far, 0, 0}),
       {{-12, 0, 0}, {-8, 0, 0}, {8, 0, 0}, {12, 0, 0}}},
      {"circle through a sphere", sphere, Arc({5, 0, 0}, 5, -1, 5), {{2.5, 4.3301270189, 0}, {2.5, -4.3301270189, 0}}},
      {"arc that misses it", sphere, Arc({5, 0, 0}, 5, -1, 1), {}},
      {"line through a free form", tube, Segment({-9, 0, 1}, {9, 0, 1}), {{-5, 0, 1}, {5, 0, 1}}},
      {"line that ends on a free form", tube, Segment({0, 0, 1}, {5 - tiny, 0, 1}), {{5, 0, 1}}},
      {"line along a free form", tube, Segment({5, 0, 1}, {5, 0, 9}), {}},
  };
  for (const auto& c : cases) {
    int count = 7;
    FRPosition* points;
    const int answer = MilIntersectors::IntersectSurfaceWithCurve(Surface(c.surface), c.curve, count, points);
    EXPECT_EQ(Taken(answer, count, points), c.points) << c.what;
  }
}

TEST(Intersections, CurvesMeetCurvesWithinTheirLimits) {
  const double tiny = 1e-7;
  const struct {
    const char* what;
    MOD_CURVE first, second;
    std::vector<FRPosition> points;
  } cases[] = {
      {"crossing lines", Segment({0, 0, 0}, {9, 9, 0}), Segment({0, 4, 0}, {9, 4, 0}), {{4, 4, 0}}},
      {"lines that meet at an end", Segment({0, 0, 0}, {9, 0, 0}), Segment({9, tiny, 0}, {9, 5, 0}), {{9, 0, 0}}},
      {"skew lines", Segment({0, 0, 0}, {9, 9, 0}), Segment({0, 4, 0.1}, {9, 4, 0.1}), {}},
      {"lines one behind the other", Segment({0, 0, 0}, {4, 0, 0}), Segment({4, 0, 0}, {9, 0, 0}), {{4, 0, 0}}},
      {"overlapping lines", Segment({0, 0, 0}, {6, 0, 0}), Segment({4, 0, 0}, {9, 0, 0}), {}},
      {"line and circle", Segment({-9, 3, 0}, {9, 3, 0}), Arc({0, 0, 0}, 5), {{-4, 3, 0}, {4, 3, 0}}},
      {"line that touches a circle", Segment({-9, 5, 0}, {9, 5, 0}), Arc({0, 0, 0}, 5), {{0, 5, 0}}},
      {"circle and circle", Arc({0, 0, 0}, 5), Arc({6, 0, 0}, 5), {{3, 4, 0}, {3, -4, 0}}},
      {"one circle", Arc({0, 0, 0}, 5), Arc({0, 0, 0}, 5), {}},
      {"circle at its seam", Arc({0, 0, 0}, 5), Segment({5, 0, -5}, {5, 0, 5}), {{5, 0, 0}}},
  };
  for (const auto& c : cases) {
    int count = 7;
    FRPosition* points;
    const int answer = MilIntersectors::IntersectCurveWithCurve(c.first, c.second, count, points);
    EXPECT_EQ(Taken(answer, count, points), c.points) << c.what;
  }
  int count;
  FRPosition* points;
  const int answer = MilIntersectors::IntersectCurveWithCurve(Wave(), Segment({-5, 0, 0}, {20, 0, 0}), count, points);
  EXPECT_EQ(Taken(answer, count, points).size(), 4) << "a wave crosses its axis";
}
