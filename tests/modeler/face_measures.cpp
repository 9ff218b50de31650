#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeFace.hxx>
#include <GeomConvert.hxx>
#include <GeomConvert_ApproxCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <Geom_TrimmedCurve.hxx>

#include "tests/solids.h"

// Boxes, areas, extents and bounds of faces against what a person would work out.

namespace {

constexpr double kTurn = 2 * FR_PI;
const double kRoot2 = std::sqrt(2.);

void ExpectBox(const FRBox& box, const FRPosition& low, const FRPosition& high, const char* what) {
  EXPECT_LT(box.low().distance(low), 1e-7) << what;
  EXPECT_LT(box.high().distance(high), 1e-7) << what;
}

Part InnerHalfOfRing() {
  return Torus(10, 2) - (Block(40, 40, 10).At(0, 0, 5) - Cylinder(20, 20).At(0, 0, 10));
}

struct Ends {
  FRPosition p1, p2;
  double r1 = -1, r2 = -1;
};

}  // namespace

TEST(FaceBox, IsTight) {
  const struct {
    const char* what;
    Part part;
    FRPosition at, low, high;
  } cases[] = {
      {"tilted wall",
       Cylinder(20, 10 * kRoot2).Facing(0, 1, 1),
       {10, -5, -5},
       {-10, -10 - 5 * kRoot2, -10 - 5 * kRoot2},
       {10, 5 * kRoot2, 5 * kRoot2}},
      {"torus", Torus(10, 2), {12, 0, 0}, {-12, -12, -2}, {12, 12, 2}},
      {"tilted torus",
       Torus(10, 2).Facing(0, 1, 1),
       {12, 0, 0},
       {-12, -(5 * kRoot2 + 2), -(5 * kRoot2 + 2)},
       {12, 5 * kRoot2 + 2, 5 * kRoot2 + 2}},
      {"quarter of a torus",
       Torus(10, 2) - Block(40, 20, 10).At(0, 10, 5) - Block(20, 40, 10).At(10, 0, 5),
       {-7, -7, 2},
       {-12, -12, -2},
       {0, 0, 2}},
      {"cone to its apex", Cone(0, 10, 5).Facing(1, 0, 0), {-2.5, 0, 2.5}, {-5, -5, -5}, {0, 5, 5}},
      {"cap of a ball", Sphere(20) - Block(40, 40, 20).At(0, 0, 26), {0, 0, -10}, {-10, -10, -10}, {10, 10, 6}},
      {"small cap of a ball", Sphere(20) - Block(40, 40, 20).At(0, 0, 14), {0, 0, -6}, {-8, -8, -6}, {8, 8, -6}},
  };
  for (const auto& c : cases) ExpectBox(FaceAt(c.part, c.at).get_box(), c.low, c.high, c.what);
}

TEST(FaceArea, IsExactOnElementarySurfaces) {
  const Part ball = Sphere(20), ring = Torus(10, 2);
  const double wholeRing = 4 * FR_PI * FR_PI * 20;
  const struct {
    const char* what;
    Part part;
    FRPosition at;
    double area;
  } cases[] = {
      {"plate with a hole", Plate(5, 20, 10) - Drill(6, 9), {9, 4, 0}, 200 - 9 * FR_PI},
      {"bore", Plate(5, 20, 10) - Drill(6, 9), {3, 0, -2}, 30 * FR_PI},
      {"frustum", Cone(4, 10, 4), {3.5, 0, -2}, FR_PI * 7 * 5},
      {"cone to its apex", Cone(0, 6, 4), {1.5, 0, -2}, 15 * FR_PI},
      {"whole ball", ball, {10, 0, 0}, 400 * FR_PI},
      {"cap of a ball", ball - Block(40, 40, 20).At(0, 0, 26), {0, 0, -10}, kTurn * 10 * 16},
      {"ball with a dimple", ball - Cylinder(12, 20).Facing(1, 0, 0).At(18, 0), {-10, 0, 0}, kTurn * 10 * 18},
      {"whole ring", ring, {12, 0, 0}, wholeRing},
      {"half a ring", ring - Block(40, 20, 10).At(0, 10, 5), {0, -12, 0}, wholeRing / 2},
      {"inner half of a ring", InnerHalfOfRing(), {8, 0, 0}, kTurn * (20 * FR_PI - 8)},
  };
  for (const auto& c : cases) EXPECT_NEAR(FaceAt(c.part, c.at).area(0.01), c.area, 1e-8 * c.area) << c.what;
}

// Cut off beside its middle, the ring still has a point at every angle, one way round and the other.
TEST(FaceArea, OfTwoPiecesIsThatOfTheRing) {
  const Part ring = Torus(6, 3), rest = ring - Cylinder(8, 20).Facing(-1, 0, 0).At(3, -1, -1);
  double area = 0;
  for (const Part& piece : {rest, ring - rest}) {
    MODENT_LIST faces;
    piece.Body().all_faces(faces);
    for (const MOD_FACE face : faces)
      if (face.analytic_type() == mil_surf_type::torus) area += face.area(0.01);
  }
  EXPECT_NEAR(area, 72 * FR_PI * FR_PI, 1e-3);
}

// The pole, in which the ring meets itself, lies between its two sides.
TEST(FaceArea, OfARingThatTouchesItsAxis) {
  const Handle(Geom_ToroidalSurface) ring = new Geom_ToroidalSurface(gp_Ax3(), 5, 5);
  for (const double side : {FR_PI_by_2, FR_PI}) {
    const Part corner(BRepBuilderAPI_MakeFace(ring, 0, FR_PI_by_2, side, side + FR_PI_by_2, FR_RESABS).Shape());
    const MOD_BODY sheet = corner;
    double area = 0;
    EXPECT_EQ(sheet.get_mass_properties(nullptr, nullptr, &area), 1);
    EXPECT_NEAR(area, 25 * FR_PI_by_2 * (FR_PI_by_2 - 1), 1e-9) << side;
    EXPECT_NEAR(sheet.face().area(0.01), area, 1e-9) << side;
  }
}

TEST(FaceExtents, RunAlongTheAxisAndAwayFromIt) {
  const MOD_FACE cone = FaceAt(Cone(4, 10, 4).At(1, 0), {4.5, 0, -2});
  Ends ends;
  ASSERT_TRUE(cone.getConeParamsAxialExtents(ends.p1, ends.p2, ends.r1, ends.r2));
  EXPECT_EQ(ends.p1, FRPosition(1, 0, 0));  // the axis runs towards the wider end
  EXPECT_EQ(ends.p2, FRPosition(1, 0, -4));
  EXPECT_NEAR(ends.r1, 2, 1e-9);
  EXPECT_NEAR(ends.r2, 5, 1e-9);
  ASSERT_TRUE(cone.GetRadialExtentsOfConicalFace(ends.p1, ends.r1, ends.p2, ends.r2));
  EXPECT_NEAR(ends.p1.distance({1, 0, 0}), 2, 1e-9);
  EXPECT_NEAR(ends.p2.distance({1, 0, -4}), 5, 1e-9);
  EXPECT_FALSE(cone.getTorusParamsAxialExtents(ends.p1, ends.p2, ends.r1, ends.r2));

  const MOD_FACE ring = FaceAt(InnerHalfOfRing(), {8, 0, 0});
  ASSERT_TRUE(ring.getTorusParamsAxialExtents(ends.p1, ends.p2, ends.r1, ends.r2));
  EXPECT_NEAR(ends.p1.distance(ends.p2), 4, 1e-9);
  ASSERT_TRUE(ring.GetRadialExtentsOfToroidalFace(ends.p1, ends.r1, ends.p2, ends.r2, 5, 5));
  EXPECT_NEAR(ends.r1, 8, 1e-9);
  EXPECT_NEAR(ends.r2, 10, 1e-9);
  EXPECT_NEAR(ends.p1.distance({0, 0, 0}), 8, 1e-9);

  // A ball with a flat on its side, seen along the flat's normal and across it.
  const MOD_FACE ball = FaceAt(Sphere(20) - Block(40, 40, 20).Facing(1, 0, 0).At(26, 0), {-10, 0, 0});
  ASSERT_TRUE(ball.getSphereParamsAxialExtents(FRXAxis, ends.p1, ends.p2, ends.r1, ends.r2));
  EXPECT_EQ(ends.p1, FRPosition(-10, 0, 0));
  EXPECT_EQ(ends.p2, FRPosition(6, 0, 0));
  EXPECT_NEAR(ends.r1, 0, 1e-9);
  EXPECT_NEAR(ends.r2, 8, 1e-9);
  ASSERT_TRUE(ball.GetRadialExtentsOfSphericalFace(FRZAxis, ends.p1, ends.r1, ends.p2, ends.r2));
  EXPECT_NEAR(ends.r1, 0, 1e-9);
  EXPECT_NEAR(ends.r2, 10, 1e-9);
  EXPECT_TRUE(ball.isOnFace(ends.p2));
  EXPECT_FALSE(ball.getSphereParamsAxialExtents(FRNullUnitVector, ends.p1, ends.p2, ends.r1, ends.r2));
}

TEST(FaceBounds, AgreeWithParametersAtTheEdges) {
  const struct {
    const char* what;
    Part part;
    FRPosition at;
    double uLength, vLength;
  } cases[] = {
      {"plane with a hole", Plate(5, 20, 10) - Drill(6, 9), {9, 4, 0}, 20, 10},
      {"bore", Plate(5, 20, 10) - Drill(6, 9), {3, 0, -2}, kTurn, 5},
      {"half a bore", Plate(5, 20, 10) - Drill(6, 9).At(10, 0), {7, 0, -2}, FR_PI, 5},
      {"cone to its apex", Cone(0, 6, 4), {1.5, 0, -2}, kTurn, 5},
      {"half a ring", Torus(10, 2) - Block(40, 20, 10).At(0, 10, 5), {0, -12, 0}, FR_PI, kTurn},
      {"cap of a ball", Sphere(20) - Block(40, 40, 20).At(0, 0, 20), {0, 0, -10}, kTurn, FR_PI_by_2},
  };
  for (const auto& c : cases) {
    const MOD_FACE face = FaceAt(c.part, c.at);
    double b[4], u, v;
    ASSERT_TRUE(face.GetUVBounds(b));
    EXPECT_NEAR(b[1] - b[0], c.uLength, 1e-9) << c.what;
    EXPECT_NEAR(b[3] - b[2], c.vLength, 1e-9) << c.what;
    MODENT_LIST edges;
    face.all_edges(edges);
    for (int i = 0; i < edges.num_ents(); ++i) {
      ASSERT_TRUE(face.geometry().param(MOD_EDGE(edges[i]).mid_pos(), u, v));
      EXPECT_TRUE(u > b[0] - 1e-6 && u < b[1] + 1e-6 && v > b[2] - 1e-6 && v < b[3] + 1e-6) << c.what;
    }
  }
}

TEST(FaceKind, TellsASweepWrittenAsASpline) {
  const Handle(Geom_Curve) arc = new Geom_TrimmedCurve(new Geom_Ellipse(gp_Ax2(), 5, 4), 0, 1);
  const Handle(Geom_Surface) sweep =
      new Geom_SurfaceOfLinearExtrusion(GeomConvert_ApproxCurve(arc, 1e-7, GeomAbs_C2, 9, 5).Curve(), gp::DZ());
  for (const double lean : {0.0, 0.1}) {
    const Handle(Geom_BSplineSurface) spline =
        GeomConvert::SurfaceToBSplineSurface(new Geom_RectangularTrimmedSurface(sweep, 0, 5, false));
    spline->SetPole(2, 2, spline->Pole(2, 2).Translated(gp_Vec(lean, 0, 0)));
    const MOD_BODY sheet = Part(BRepBuilderAPI_MakeFace(spline, FR_RESABS).Shape());
    MILSurfaceType kind = MILSurfaceType::unknown;
    int simplified = 0;
    FRPosition point;
    FRUnitVector direction;
    double a = 0, b = 0;
    ASSERT_TRUE(sheet.face().GetSimplifiedSurfParams2(kind, simplified, point, direction, a, b));
    EXPECT_EQ(kind, lean == 0 ? MILSurfaceType::extrusion : MILSurfaceType::general);
    EXPECT_EQ(parallel(direction, FRZAxis) != 0, lean == 0);
  }
}
