#include <Geom_BSplineSurface.hxx>
#include <Geom_BezierCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Line.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <TColgp_Array1OfPnt.hxx>
#include <TColgp_Array2OfPnt.hxx>

#include "modeler/records/occt_values.h"
#include "tests/modeler/geometry.h"
#include "tests/modeler/shape_checks.h"
#include "tests/solids.h"

namespace {

Handle(Geom_Surface) Patch() {
  TColgp_Array2OfPnt poles(1, 4, 1, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j) poles(i + 1, j + 1) = gp_Pnt(2 * i, 2 * j, 0.3 * i * j * (3 - i));
  TColStd_Array1OfReal knots(1, 2);
  TColStd_Array1OfInteger times(1, 2);
  knots(1) = 0, knots(2) = 1, times.Init(4);
  return new Geom_BSplineSurface(poles, knots, knots, times, times, 3, 3);
}
Handle(Geom_Surface) PatchWithoutTangentInACorner() {
  const auto patch = Handle(Geom_BSplineSurface)::DownCast(Patch());
  patch->SetPole(4, 1, patch->Pole(3, 1).Translated({5e-7, 0, 0}));
  patch->SetUKnot(2, 10);
  return Handle(Geom_Surface)(patch);
}
Handle(Geom_Curve) Bow() {
  TColgp_Array1OfPnt poles(1, 3);
  poles(1) = gp_Pnt(4, 0, 0), poles(2) = gp_Pnt(5, 0, 2), poles(3) = gp_Pnt(8, 0, 3);
  return new Geom_BezierCurve(poles);
}

}  // namespace

TEST(Makers, ExtendSurfacesOverABox) {
  const struct {
    const char* what;
    Handle(Geom_Surface) geom;
    FRBox box;
    bool grows;
    FRPosition covered;  // in the plane of the extension, seen from above
  } cases[] = {
      {"patch", Patch(), {{-4, -4, -9}, {10, 10, 9}}, true, {9, 3, 0}},
      {"patch without a tangent in a corner",
       PatchWithoutTangentInACorner(),
       {{-4, -4, -9}, {10, 10, 9}},
       true,
       {9, 3, 0}},
      {"patch larger than the box", Patch(), {{2, 2, -9}, {4, 4, 9}}, false, {3, 3, 0}},
      {"sweep", new Geom_SurfaceOfLinearExtrusion(Bow(), gp::DY()), {{0, -9, -9}, {20, 9, 9}}, true, {19, 50, 0}},
      {"revolution", new Geom_SurfaceOfRevolution(Bow(), gp::OZ()), {{-20, -20, -9}, {20, 20, 9}}, true, {0, 19, 0}},
      {"cylinder", new Geom_CylindricalSurface(gp_Ax3(), 5), {{-99, -99, -99}, {99, 99, 99}}, false, {3, 4, 0}},
  };
  for (const auto& c : cases) {
    const MOD_SURFACE surface = Surface(c.geom);
    MOD_SURFACE larger;
    ASSERT_EQ(MIL_MODELER().CreateExtendedSurface(MOD_BODY(), surface, c.box, larger), 1);
    EXPECT_EQ(larger != surface, c.grows) << c.what;
    for (double u : {0.1, 0.5, 0.9}) {
      FRPosition before, after;
      surface.eval_UVparam(u, 0.7, &before);
      larger.eval_UVparam(u, 0.7, &after);
      EXPECT_EQ(before, after) << c.what << ": parameters stay";
    }
    const MOD_CURVE upright =
        MIL_MODELER().CreateLineSegment(c.covered - FRVector(0, 0, 50), c.covered + FRVector(0, 0, 50), 0);
    int count;
    FRPosition* points;
    MilIntersectors::IntersectSurfaceWithCurve(larger, upright, count, points);
    delete[] points;
    EXPECT_EQ(count > 0, c.what != std::string("cylinder")) << c.what;
  }
}

TEST(Makers, CurvesAndTheirLimits) {
  MIL_MODELER make;
  EXPECT_EQ(make.CreateLineSegment({1, 2, 3}, {1, 2, 3}, 0).data(), nullptr);
  const MOD_CURVE segment = make.CreateLineSegment({0, 0, 0}, {3, 4, 0}, 0);
  FRInterval range;
  segment.getInterval(range);
  EXPECT_TRUE(range.low() == 0 && range.high() == 5);
  EXPECT_EQ(make.SetMaxLimits(segment), 1);
  FRPosition foot;
  segment.GetClosestPoint({30, 40, 1}, foot);
  EXPECT_EQ(foot, FRPosition(30, 40, 0));

  const MOD_CURVE circle = make.CreateCircle({1, 0, 0}, -FRZAxis, 2, {1, 5, 7});
  FRPosition start;
  FRUnitVector tangent;
  circle.eval_position(0, start, &tangent);
  EXPECT_EQ(start, FRPosition(1, 2, 0));
  EXPECT_EQ(tangent, FRXAxis) << "right-handed about the axis";
  EXPECT_EQ(make.CreateCircle({1, 0, 0}, FRNullUnitVector, 2, {1, 5, 7}).data(), nullptr);
}

TEST(Makers, PlanesSweepsAndOffsets) {
  MIL_MODELER make;
  MOD_SURFACE surface;
  EXPECT_EQ(make.CreatePlaneSurface({1, 2, 3}, FRNullUnitVector, surface), 0);
  EXPECT_EQ(surface.data(), nullptr);

  const MOD_CURVE line = make.CreateLineSegment({0, 0, 0}, {3, 4, 0}, 0);
  EXPECT_EQ(make.CreateSweepSurface(line, normalise({3, 4, 0}), surface), 0) << "along itself";
  EXPECT_EQ(make.CreateSweepSurface(line, FRZAxis, surface), 1);
  EXPECT_EQ(surface.type(), mil_surf_type::plane);
  EXPECT_EQ(make.CreateSweepSurface(make.CreateCircle({0, 0, 0}, FRZAxis, 2, {1, 0, 0}), FRZAxis, surface), 1);
  FRPosition root;
  FRUnitVector axis;
  double radius, halfAngle;
  ASSERT_EQ(surface.get_cyl_params(root, radius, halfAngle, axis), 1);
  EXPECT_NEAR(radius, 2, 1e-9);

  gp_Ax3 inwards;
  inwards.YReverse();
  for (const bool bore : {false, true}) {
    const MOD_SURFACE wall = Surface(new Geom_CylindricalSurface(bore ? inwards : gp_Ax3(), 5));
    ASSERT_EQ(make.CreateOffsetSurface(MOD_BODY(), wall, 1, surface), 1);
    surface.get_cyl_params(root, radius, halfAngle, axis);
    EXPECT_DOUBLE_EQ(radius, bore ? 4 : 6) << "along the surface's own normal";
    EXPECT_EQ(make.CreateOffsetSurface(MOD_BODY(), wall, bore ? 6 : -6, surface), 0) << "beyond the axis";
  }
  const MOD_SURFACE ball = Surface(new Geom_SphericalSurface(gp_Ax3(), 5)),
                    ring = Surface(new Geom_ToroidalSurface(gp_Ax3(), 10, 5));
  for (const MOD_SURFACE& round : {ball, ring}) {
    EXPECT_EQ(make.CreateOffsetSurface(MOD_BODY(), round, -4, surface), 1);
    EXPECT_EQ(surface.type(), round.type());
    EXPECT_EQ(make.CreateOffsetSurface(MOD_BODY(), round, -7, surface), 0) << "beyond the axis";
  }
}

TEST(Makers, PatchesAcrossCurvesThatLieInNoPlane) {
  const struct {
    const char* what;
    std::vector<FRPosition> corners;
    FRPosition middle;
  } cases[] = {
      {"a saddle", {{0, 0, 0}, {10, 0, 2}, {10, 10, 0}, {0, 10, 2}}, {5, 5, 1}},
      {"round a corner", {{2, 0, 0}, {2, 0, 5}, {0, 0, 5}, {0, 2, 5}, {0, 2, 0}}, {0.73, 0.73, 2.5}},
  };
  for (const auto& c : cases) {
    const std::size_t count = c.corners.size();
    MODENT_LIST curves;
    for (std::size_t i = 0; i < count; ++i)
      curves.add(MIL_MODELER().CreateLineSegment(c.corners[i], c.corners[(i + 1) % count], 1).entity());
    MOD_BODY patch = MIL_MODELER().CreateFillupSurface(curves);
    ASSERT_EQ(patch.num_faces(), 1) << c.what;
    EXPECT_EQ(patch.face().num_edges(), static_cast<int>(count)) << c.what;
    EXPECT_TRUE(patch.check() && IsValid(patch)) << c.what;
    EXPECT_NEAR(patch.face().get_shortest_distance(c.middle), 0, 0.02) << c.what;
    patch.delete_body();
  }
}

TEST(GeometryMakers, MakesNoSheetWhoseOutlineCrossesItself) {
  FRPosition corners[] = {{0, 0, 0}, {40, 0, 0}, {40, 30, 0}, {20, 30, 0}, {20, -10, 0}, {0, -10, 0}};
  EXPECT_TRUE(mil_modeler->CreateSheetBody(6, corners, FRZAxis, nullptr, nullptr, nullptr).isNULL());
  corners[4] = {20, 10, 0}, corners[5] = {0, 10, 0};
  MOD_BODY sheet = mil_modeler->CreateSheetBody(6, corners, FRZAxis, nullptr, nullptr, nullptr);
  EXPECT_EQ(sheet.num_faces(), 1);
  sheet.delete_body();
}

TEST(GeometryMakers, WidensAnEllipticSheet) {
  const MOD_BODY rod = Cylinder(10, 20) - Block(50, 50, 50).Facing(-1, 0, -1).At(0, 0, -10);
  MOD_BODY sheet = FaceAt(rod, {0, 0, -10}).make_sheet();
  MODENT_LIST edges;
  sheet.all_edges(edges);
  std::vector<double> distances(edges.num_ents(), 1);
  MOD_BODY wider = mil_modeler->CreateDiffExtrapolSheetBody(sheet, edges, distances.data(), 1);
  EXPECT_NEAR(wider.get_box().high().y(), 6, 1e-6);
  wider.delete_body();
  sheet.delete_body();
}
