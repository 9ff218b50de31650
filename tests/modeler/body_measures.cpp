#include <gtest/gtest.h>

#include <BRepPrimAPI_MakeCylinder.hxx>
#include <Geom_Circle.hxx>

#include "modeler/bodies/volume_checks.h"
#include "modeler/records/records.h"
#include "tests/solids.h"

TEST(Measures, AreThoseOfTheSolid) {
  const double pi = FR_PI;
  const struct {
    const char* what;
    Part part;
    double volume, area;
    FRPosition centre;
    FRBox box;
  } cases[] = {
      {"block", Block(4, 6, 2), 48, 88, {0, 0, -1}, {{-2, -3, -2}, {2, 3, 0}}},
      {"cylinder", Cylinder(10, 20), 500 * pi, 250 * pi, {0, 0, -10}, {{-5, -5, -20}, {5, 5, 0}}},
      {"cone", Cone(0, 6, 4), 12 * pi, 24 * pi, {0, 0, -3}, {{-3, -3, -4}, {3, 3, 0}}},
      {"sphere", Sphere(6), 36 * pi, 36 * pi, {0, 0, 0}, {{-3, -3, -3}, {3, 3, 3}}},
      {"ring", Torus(10, 2), 80 * pi * pi, 80 * pi * pi, {0, 0, 0}, {{-12, -12, -2}, {12, 12, 2}}},
      {"hollow sphere far away",
       (Sphere(6) - Sphere(4)).At(1000, 2000, -3000),
       76 * pi / 3,
       52 * pi,
       {1000, 2000, -3000},
       {{997, 1997, -3003}, {1003, 2003, -2997}}},
      {"half a sphere, cut through its poles",
       Sphere(6) - Block(10, 10, 10).Facing(1, 0, 0),
       18 * pi,
       27 * pi,
       {9. / 8, 0, 0},
       {{0, -3, -3}, {3, 3, 3}}},
      {"plate with a hole off its middle",
       Plate(10, 40, 20) - Drill(10, 10).At(10, 0),
       8000 - 250 * pi,
       2800 - 50 * pi + 100 * pi,
       {-2500 * pi / (8000 - 250 * pi), 0, -5},
       {{-20, -10, -10}, {20, 10, 0}}},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    FRPosition centre;
    double volume = 0, area = 0;
    EXPECT_EQ(body.get_mass_properties(&centre, &volume, &area), 1) << c.what;
    EXPECT_NEAR(VolumeOf(body) / c.volume, 1, 1e-9) << c.what;
    EXPECT_EQ(volume, VolumeOf(body)) << c.what;
    EXPECT_NEAR(area / c.area, 1, 1e-9) << c.what;
    EXPECT_LT(centre.distance(c.centre), 1e-8) << c.what;
    EXPECT_EQ(body.get_box(), c.box) << c.what;
  }
}

TEST(Measures, OfABallHoldWhereACutPassesItsPole) {
  const MOD_BODY ball = Sphere(4);
  MODENT_LIST front, back;
  ASSERT_TRUE(ball.section({0, 0, 2}, {2, 0, 1}, front, back));
  double volume = 0;
  for (const MODENT_LIST& side : {front, back}) {
    MOD_BODY half = side[0];
    volume += VolumeOf(half);
    half.delete_body();
  }
  EXPECT_NEAR(volume, VolumeOf(ball), 1e-6);
}

TEST(Measures, TellWhetherASolidIsAWholeChangeInAnyUnit) {
  for (const double size : {1e-3, 1., 1e3}) {
    const MOD_BODY cube = Block(size, size, size);
    const double volume = size * size * size;
    EXPECT_TRUE(IsWholeChange(cube, 5 * volume, 4 * volume)) << size;
    EXPECT_FALSE(IsWholeChange(cube, 5 * volume, 3 * volume)) << size;
  }
}

// Files keep their edges only as exact as their tolerance, far from where a body is measured.
TEST(Measures, HoldWhereEdgesLeaveGaps) {
  const MOD_BODY plate = Plate(10, 40, 20) - Block(10, 10, 10);
  for (MDLEdge* edge : InOrder(plate.data()->edges)) edge->t1 -= 0.01;
  EXPECT_NEAR(VolumeOf(plate), 7000, 1e-3);

  const MOD_BODY rod = Cylinder(10, 20);  // with its rims beside the wall
  for (MDLEdge* edge : InOrder(rod.data()->edges)) Handle(Geom_Circle)::DownCast(edge->curve->geom)->SetRadius(5.01);
  EXPECT_NEAR(VolumeOf(rod), 500 * FR_PI, 1e-2);
}

// A fillet around the foot of a branch is a spline closed only up to the seam's tolerance, or has pieces so narrow that
// their derivatives are mere rounding.
TEST(Measures, OfAPipeTeeCountItsFillet) {
  const struct {
    gp_Dir way;
    double radius;
  } branches[] = {{gp::DX(), 10}, {-gp::DX(), 5}};
  const Part pipe(BRepPrimAPI_MakeCylinder(20, 80).Shape());
  for (const auto& branch : branches) {
    const double r = branch.radius;
    const Part tee = pipe + Part(BRepPrimAPI_MakeCylinder(gp_Ax2({0, 0, 40}, branch.way), r, 60).Shape());
    const double added = VolumeOf(Fillet(tee, 1, {{branch.way.X() * std::sqrt(400 - r * r), r, 40}})) - VolumeOf(tee);
    EXPECT_GT(added, 0) << r;
    EXPECT_LT(added, FR_PI * r) << r;
  }
}

// No body with such a face counts as larger or smaller than another.
TEST(Measures, AreRefusedWhereAFaceHasNone) {
  const MOD_BODY rod = Cylinder(10, 20);
  for (MDLEdge* edge : InOrder(rod.data()->edges))
    Handle(Geom_Circle)::DownCast(edge->curve->geom)->SetRadius(std::nan(""));
  double volume = 7;
  EXPECT_EQ(rod.volume(volume), 0);
  EXPECT_EQ(rod.get_mass_properties(nullptr, &volume), 0);
  EXPECT_EQ(volume, 7);
}

// The centre of a face is taken through its sheet, which has an area but no volume.
TEST(Measures, OfASheetAreThoseOfItsArea) {
  const MOD_BODY part = Plate(10, 40, 20) - Drill(10, 10).At(10, 0);
  MOD_BODY sheet = FaceAt(part, {-10, 0, 0}).make_sheet();
  FRPosition centre;
  double area = 0;
  EXPECT_EQ(sheet.get_mass_properties(&centre, nullptr, &area), 1);
  EXPECT_NEAR(area, 800 - 25 * FR_PI, 1e-9);
  EXPECT_LT(centre.distance({-250 * FR_PI / area, 0, 0}), 1e-9);
  EXPECT_EQ(VolumeOf(sheet), 0);
  sheet.delete_body();
}

TEST(Measures, InertiaIsThatOfABlock) {
  const MOD_BODY block = Block(4, 6, 2);
  double xx = 0, yy = 0, zz = 0, xy = 1;
  EXPECT_EQ(block.get_mass_properties(nullptr, nullptr, nullptr, nullptr, &xx, &yy, &zz, &xy), 1);
  EXPECT_NEAR(xx, 48 * (36 + 4) / 12., 1e-9);
  EXPECT_NEAR(yy, 48 * (16 + 4) / 12., 1e-9);
  EXPECT_NEAR(zz, 48 * (16 + 36) / 12., 1e-9);
  EXPECT_NEAR(xy, 0, 1e-9);
}
