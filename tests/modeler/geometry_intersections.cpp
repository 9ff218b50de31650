#include <GeomConvert.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_BezierCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <TColgp_Array1OfPnt.hxx>

#include "modeler/intersections/elementary_intersection.h"
#include "modeler/records/occt_values.h"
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
      {"endless line along a free form", tube, Segment({5, 0, -far}, {5, 0, far}), {}},
      {"endless line beside a free form", tube, Segment({5.01, 0, -far}, {5.01, 0, far}), {}},
      {"long line through a hill",
       Hill(),
       Segment({5, -far, 3}, {5, far, 3}),
       {{5, 1.4644660941, 3}, {5, 8.5355339059, 3}}},
      {"line that touches its top", Hill(), Segment({5, -9, 6}, {5, 19, 6}), {{5, 5, 6}}},
      {"line past its border", Hill(), Segment({10.1, -9, 3}, {10.1, 19, 3}), {}},
      {"circle round a slope",
       Hill(),
       Arc({5, 0, 3}, 3),
       {{7.6182702418, 1.4644660941, 3}, {2.3817297582, 1.4644660941, 3}}},
  };
  for (const auto& c : cases) {
    int count = 7;
    FRPosition* points;
    const int answer = MilIntersectors::IntersectSurfaceWithCurve(Surface(c.surface), c.curve, count, points);
    EXPECT_EQ(Taken(answer, count, points), c.points) << c.what;
  }
}

// A line comes from beyond the border, and goes beyond it again: between the two lies only a short way on either side.
TEST(Intersections, StraightLinesMeetASmallCornerPatch) {
  const Handle(Geom_Surface) round = new Geom_ToroidalSurface(gp_Ax3(), 5.5, 0.5);
  const Handle(Geom_Surface) patch = GeomConvert::SurfaceToBSplineSurface(
      new Geom_RectangularTrimmedSurface(round, 0, FR_PI_by_2, 1.5 * FR_PI, 2 * FR_PI));
  for (int i = 1; i < 10; ++i)
    for (int j = 1; j < 10; ++j) {
      const FRPosition on = FromOcct(round->Value(i * FR_PI / 20, 1.5 * FR_PI + j * FR_PI / 20));
      for (const double length : {20, 1000}) {
        int count = 0;
        FRPosition* points;
        const MOD_CURVE line = Segment({on.x(), on.y(), 10}, {on.x(), on.y(), 10 - length});
        const int answer = MilIntersectors::IntersectSurfaceWithCurve(Surface(patch), line, count, points);
        EXPECT_EQ(Taken(answer, count, points), std::vector<FRPosition>{on}) << i << " " << j << " " << length;
      }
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

namespace {

struct Branch {
  mil_curve_type type;
  double length;  // 0 when unbounded
  bool closed;
};
constexpr auto kLine = mil_curve_type::line, kCircle = mil_curve_type::circle, kEllipse = mil_curve_type::ellipse,
               kGeneral = mil_curve_type::general;

gp_Ax3 Frame(double x, double y, double z, const gp_Dir& axis) {
  return gp_Ax3(gp_Pnt(x, y, z), axis);
}
Handle(Geom_Surface) Tube(const Handle(Geom_Surface) & geom, double height) {
  return GeomConvert::SurfaceToBSplineSurface(new Geom_RectangularTrimmedSurface(geom, 0, 2 * FR_PI, -height, height));
}
Handle(Geom_Surface) Vase() {
  TColgp_Array1OfPnt poles(1, 4);
  const gp_Pnt meridian[] = {{5, 0, 0}, {9, 0, 3}, {2, 0, 6}, {6, 0, 10}};
  for (int i = 0; i < 4; ++i) poles(i + 1) = meridian[i];
  return new Geom_SurfaceOfRevolution(new Geom_BezierCurve(poles), gp::OZ());
}

}  // namespace

TEST(Intersections, SurfacesMeetInOneCurveForEachBranch) {
  const gp_Dir x = gp::DX(), y = gp::DY(), z = gp::DZ(), slanted(1, 0, 1), skew(0.1, 0.2, 1);
  const Handle(Geom_Surface) cylinder = new Geom_CylindricalSurface(gp_Ax3(), 5),
                             torus = new Geom_ToroidalSurface(gp_Ax3(), 10, 2);
  const Handle(Geom_Surface) cone = new Geom_ConicalSurface(gp_Ax3(), FR_PI / 4, 0),
                             sphere = new Geom_SphericalSurface(gp_Ax3(), 6);
  const auto plane = [](const gp_Ax3& frame) -> Handle(Geom_Surface) { return new Geom_Plane(frame); };
  const auto bore = [](const gp_Ax3& frame, double radius) -> Handle(Geom_Surface) {
    return new Geom_CylindricalSurface(frame, radius);
  };
  const double ring = 10 * FR_PI;
  const struct {
    const char* what;
    Handle(Geom_Surface) a, b;
    std::vector<Branch> branches;
  } cases[] = {
      {"planes", plane(Frame(0, 0, 0, x)), plane(Frame(0, 0, 3, z)), {{kLine, 0, false}}},
      {"parallel planes", plane(Frame(0, 0, 0, z)), plane(Frame(0, 0, 3, z)), {}},
      {"one plane", plane(Frame(0, 0, 3, z)), plane(Frame(1, 2, 3, z)), {}},
      {"plane across a cylinder", plane(Frame(0, 0, 3, z)), cylinder, {{kCircle, ring, true}}},
      {"plane slanted through it", plane(Frame(0, 0, 3, slanted)), cylinder, {{kEllipse, 38.2020, true}}},
      {"plane along it", plane(Frame(3, 0, 0, x)), cylinder, {{kLine, 0, false}, {kLine, 0, false}}},
      {"plane that touches it", plane(Frame(5 + 1e-7, 0, 0, x)), cylinder, {{kLine, 0, false}}},
      {"plane through a cone's tip", plane(Frame(0, 0, 0, x)), cone, {{kLine, 0, false}, {kLine, 0, false}}},
      {"plane along a cone", plane(Frame(3, 0, 0, x)), cone, {{kGeneral, 0, false}}},
      {"plane behind a cone's tip", plane(Frame(0, 0, -3, z)), cone, {}},
      {"pipes of one radius",
       cylinder,
       bore(Frame(0, 0, 2, x), 5),
       {{kEllipse, 38.2020, true}, {kEllipse, 38.2020, true}}},
      {"pipes of nearly one radius",
       cylinder,
       bore(Frame(0, 1e-7, 2, x), 5 + 1e-8),
       {{kEllipse, 38.2020, true}, {kEllipse, 38.2020, true}}},
      {"pipe through a wider one",
       cylinder,
       bore(Frame(0, 0, 0, x), 3),
       {{kGeneral, 19.3627, true}, {kGeneral, 19.3627, true}}},
      {"oblique pipe",
       cylinder,
       bore(Frame(1, 0.5, 0.3, gp_Dir(1, 0.3, 0.2)), 3),
       {{kGeneral, 19.5519, true}, {kGeneral, 19.5519, true}}},
      {"countersink", cylinder, cone, {{kCircle, ring, true}}},
      {"ball in a bore", sphere, bore(Frame(0, 1e-8, 0, z), 5), {{kCircle, ring, true}, {kCircle, ring, true}}},
      {"plane slanted through a torus",
       plane(Frame(0, 0, 0, skew)),
       torus,
       {{kGeneral, 47.3906, true}, {kGeneral, 47.3906, true}}},
      {"plane across a tube written as a spline", plane(Frame(0, 0, 3, z)), Tube(cylinder, 9), {{kCircle, ring, true}}},
      {"plane along that tube", plane(Frame(3, 0, 0, x)), Tube(cylinder, 9), {{kLine, 18, false}, {kLine, 18, false}}},
      {"tube on its own cylinder", cylinder, Tube(cylinder, 9), {}},
      {"plane beside the tube", plane(Frame(99, 0, 0, x)), Tube(cylinder, 9), {}},
      {"plane across a vase", plane(Frame(0, 0, 4, z)), Vase(), {{kCircle, 36.3499, true}}},
      {"plane along elliptic tube", plane(Frame(1, 0, 0, x)), EllipticTube(), {{kLine, 0, false}, {kLine, 0, false}}},
      {"bore through an elliptic tube",
       EllipticTube(),
       bore(Frame(0, 0, 0, y), 2),
       {{kGeneral, 12.6155, true}, {kGeneral, 12.6155, true}}},
  };
  for (const auto& c : cases) {
    for (const bool swapped : {false, true}) {
      const MOD_SURFACE a = Surface(swapped ? c.b : c.a), b = Surface(swapped ? c.a : c.b);
      MODENT_LIST curves;
      EXPECT_EQ(MilIntersectors::IntersectSurfaceWithSurface(a, b, curves), !c.branches.empty()) << c.what;
      ASSERT_EQ(curves.num_ents(), int(c.branches.size())) << c.what << swapped;
      for (int i = 0; i < curves.num_ents(); ++i) {
        const MOD_CURVE curve(curves[i]);
        const Branch& wanted = c.branches[i];
        FRInterval range;
        curve.getInterval(range);
        EXPECT_EQ(curve.type(), wanted.type) << c.what;
        EXPECT_EQ(Period(curve.data()->geom) > 0, wanted.closed) << c.what;
        EXPECT_TRUE(wanted.length == 0 || std::fabs(curve.length(range.low(), range.high()) - wanted.length) < 1e-3)
            << c.what << i << " " << curve.length(range.low(), range.high());
        for (double part : {0.1, 0.35, 0.5, 0.8}) {
          FRPosition p;
          const double reach = std::min(range.length(), 100.),
                       middle = range.low() < -1e4 ? 0 : range.low() + reach / 2;
          curve.eval_position(middle + (part - 0.5) * reach, p);
          EXPECT_LT(a.GetClosestPoint(p).distance(p) + b.GetClosestPoint(p).distance(p), 2 * FR_KERN_RESABS) << c.what;
        }
      }
    }
  }
}

TEST(Intersections, ClosedBranchesStartOnTheWindowBorder) {
  const Handle(Geom_Surface) wall = new Geom_CylindricalSurface(gp_Ax3(), 5);
  const MOD_SURFACE cylinder = Surface(wall), spline = Surface(Tube(wall, 9));
  const MOD_SURFACE bore = Surface(new Geom_CylindricalSurface(Frame(0, 0, 0, gp::DX()), 3));
  const struct {
    const char* what;
    MOD_SURFACE other, wound;
  } cases[] = {
      {"circle", Surface(new Geom_Plane(gp_Ax3())), cylinder},
      {"ellipse", Surface(new Geom_Plane(Frame(0, 0, 0, gp_Dir(1, 0, 1)))), cylinder},
      {"bore in a wall", cylinder, bore},
      {"slanted cut through a spline tube", Surface(new Geom_Plane(Frame(0, 0, 0, gp_Dir(1, 0, 1)))), spline},
  };
  for (const auto& c : cases) {
    for (const double start : {0., 2., 5.}) {
      FRParBox range;
      c.wound.getUVRange(range);
      MOD_SURFACE wound = c.wound.copy();
      wound.SetUVRange({{start, start + range.u_range().length()}, range.v_range()});
      MODENT_LIST curves;
      ASSERT_EQ(MilIntersectors::IntersectSurfaceWithSurface(c.other, wound, curves), 1) << c.what;
      for (int i = 0; i < curves.num_ents(); ++i) {
        FRInterval limits;
        MOD_CURVE(curves[i]).getInterval(limits);
        FRPosition first;
        MOD_CURVE(curves[i]).eval_position(limits.low(), first);
        double u, v;
        wound.param(first, u, v);
        EXPECT_NEAR(std::remainder(u - start, range.u_range().length()), 0, 1e-6) << c.what << start;
      }
    }
  }
}

/// As the wall of a shaft and the round on its end do.
TEST(Intersections, CoaxialSurfacesMeetInCirclesHoweverTheyLie) {
  for (int i = 0; i < 40; ++i) {
    gp_Trsf turn;
    turn.SetRotation(gp_Ax1({-4, 2, 7}, {1, 2, -3}), 0.15 * i);
    gp_Ax3 wall({150, -80, 0}, gp::DZ()), end({150, -80, 48.5}, gp::DZ());
    wall.Transform(turn);
    end.Transform(turn);
    const auto circles =
        ElementaryIntersection(new Geom_CylindricalSurface(wall, 43), new Geom_ToroidalSurface(end, 41.5, 1.5));
    ASSERT_TRUE(circles) << i;
    ASSERT_EQ(circles->size(), 1u) << i;
    const auto circle = Handle(Geom_Circle)::DownCast(circles->front().geom);
    ASSERT_FALSE(circle.IsNull()) << i;
    EXPECT_NEAR(circle->Radius(), 43, 1e-9) << i;
    EXPECT_LT(circle->Location().Distance(end.Location()), 1e-9) << i;
  }
}
