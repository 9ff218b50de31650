/*
 * Builds solids with known blends and checks which faces are recognised as fillets, chamfers or
 * their corners, and with what radii, widths and angles. The helpers make shapes that are easily
 * mistaken, such as split slot ends, mitred slabs and tapering bevels. Most tests walk a table: a
 * part goes into Blends, which holds the outcome and the features found, and these are compared
 * with the row. The chamfer tests that need other limits call the recogniser directly with their
 * own controls and delete the features themselves.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_GTransform.hxx>
#include <algorithm>
#include <cmath>
#include <gp_GTrsf.hxx>

#include "tests/cfl/blends.h"

namespace {

const Part kBlock = Block(40, 30, 20);
// An edge is named by a point on it, here its middle. Blocks are centred in x and y, have their
// top at z = 0 and reach downwards.
const FRPosition kFrontEdge(0, -15, 0), kSideEdge(20, 0, 0), kUprightEdge(20, -15, -10);

/// A block whose top slants, so that no two edges of a corner meet at the same angle.
Part Wedge() {
  // The cutting block's top face passes through the point given to At and looks the way given to
  // Facing. Everything above the plane z = -6 - 0.3x - 0.2y goes.
  return kBlock - Block(100, 100, 50).Facing(-0.3, -0.2, -1).At(0, 0, -6);
}
// Points on the edges of the cut block: the slanted top lies at -6 + 3 = -3 above (0, -15) and at
// -6 - 6 = -12 above (20, 0). The upright edge begins at -9, so -18 is on it.
const FRPosition kSlantedFrontEdge(0, -15, -3), kSlantedSideEdge(20, 0, -12), kLowUprightEdge(20, -15, -18);

/// A slot with round ends, cut in two halves, so that each end is two quarter faces.
Part PlateWithSplitSlot() {
  const Part slot = Block(20, 8, 5) + Cylinder(8, 5).At(10, 0) + Cylinder(8, 5).At(-10, 0);
  // Each half is cut out on its own, which leaves a seam at y = 0 in both round ends.
  return Plate(10) - (slot - Block(60, 20, 20).At(0, 10, 5)) - (slot - Block(60, 20, 20).At(0, -10, 5));
}

/// Its right side is hollow, so that its upright edges there are sharper than a right angle.
Part HollowBlock() {
  // The axis lies sqrt(20² - 15²) = 13.23 beyond the right side, so a cylinder of radius 20 passes
  // exactly through the upright edges at y = 15 and y = -15.
  return kBlock - Cylinder(40, 60).At(20 + std::sqrt(20.0 * 20 - 15 * 15), 0, 10);
}

/// A slab with all edges cut off, its chamfers meeting in points, without faces in the corners.
Part MitredSlab() {
  // Half the slab's size along x, y and z. The slab is raised by 3 so that it is centred on the
  // origin and the signs below suffice to name an edge.
  const double half[] = {20, 15, 3}, width = 1;
  Part slab = Block(40, 30, 6).At(0, 0, 3);
  for (int edge = 0; edge < 12; ++edge) {
    // Four edges run along each axis, and the two signs tell them apart. Edge 5 runs along y, with
    // a = z, b = x and both signs 1, so its cut passes through x = 20, z = 2 and slopes at 45
    // degrees to x = 19, z = 3.
    const int along = edge / 4, a = (along + 1) % 3, b = (along + 2) % 3;
    const int signA = edge % 2 ? 1 : -1, signB = edge % 4 < 2 ? 1 : -1;
    double at[3] = {}, inwards[3] = {};
    at[a] = signA * (half[a] - width);
    at[b] = signB * half[b];
    inwards[a] = -signA;
    inwards[b] = -signB;
    slab = slab - Block(100, 100, 50).Facing(inwards[0], inwards[1], inwards[2]).At(at[0], at[1], at[2]);
  }
  return slab;
}

/// A round nose that goes on smoothly from a fillet's end. Squeezed, so that no edge is a circle.
Part FilletWithNose() {
  const Part ahead = Block(200, 200, 200).Facing(1, 0, 0).At(20, 0, 100);
  const Part below = Block(200, 200, 200).Facing(-0.5, -0.7071, 0.7071).At(20, -12.5, -2.5);
  // The torus carries on the fillet's tube: with its centre at y = 20 and a large radius of 30 it
  // passes y = -10, z = -5, which is the axis of a fillet of radius 5 on the front edge.
  const Part nosed = Fillet(kBlock, 5, {kFrontEdge}) + (Torus(30, 5).At(20, 20, -5) - ahead - below);
  gp_GTrsf squeeze;
  // Scales z alone, so a circle of radius 5 becomes an ellipse that is 5.25 high. A plain gp_Trsf
  // cannot scale one axis differently, hence the general transformation.
  squeeze.SetValue(3, 3, 1.05);
  return Part(BRepBuilderAPI_GTransform(nosed.Shape(), squeeze, true).Shape());
}

/// With a bevelled corner, as moulded parts have it: the bevel is wider at the bottom.
Part DraftedBlock() {
  // Tilts the right and the front wall inwards by 1 over the height of 20. The bevel stays where
  // it is, so it is set back by 6 at the bottom but only by 4 at the top, and its long edges are
  // not parallel.
  const Part beyond = Block(100, 100, 50);
  return Chamfer(kBlock, 6, {kUprightEdge}) - beyond.Facing(-1, 0, -0.05).At(20, 0, -20) -
         beyond.Facing(0, 1, -0.05).At(0, -15, -20);
}

// A socket 10 wide measures 11.55 across its corners. A cone that starts with this diameter just
// reaches the corners and bevels the edges between them, deepest in their middles.
const double kAcrossCorners = 2 / std::sqrt(3);  // of a hexagon that is 1 wide

Part Hexagon(double width, double height) {
  // The round blank has a radius of one width, while the corners of the hexagon lie at 0.58 of it,
  // so the six cuts take away its whole round wall.
  Part hexagon = Cylinder(2 * width, height);
  for (int side = 0; side < 6; ++side) {
    const double x = std::cos(side * FR_PI / 3), y = std::sin(side * FR_PI / 3);
    hexagon = hexagon - Block(100, 100, 50).Facing(-x, -y, 0).At(x * width / 2, y * width / 2);
  }
  return hexagon;
}

}  // namespace

TEST(CflRecognition, FindsBlendsAndNothingElse) {
  // The setback that makes all eight sides equal: 4.1 at each corner leaves 14 - 8.2 = 5.8 of a
  // side, and the cut is 4.1 * sqrt(2) = 5.8 long.
  const double octagon = 14 / (2 + std::sqrt(2));
  const struct {
    const char* what;
    Part part;
    // The zeros matter as much as the other counts: a wall or hole that is wrongly taken for a
    // blend shows up as a surplus in one of them.
    int fillets, cornerFillets, chamfers, cornerChamfers;
  } cases[] = {
      {"a rounded edge", Fillet(kBlock, 3, {kFrontEdge}), 1, 0, 0, 0},
      {"a block rounded all over", Fillet(kBlock, 2), 12, 8, 0, 0},
      {"a block bevelled all over", Chamfer(kBlock, 2), 0, 0, 12, 8},
      {"a slab bevelled until its edges are hardly longer than wide", Chamfer(Block(40, 30, 6), 2.5), 0, 0, 12, 8},
      {"chamfers that meet at different angles",
       Chamfer(Wedge(), 2, {kSlantedFrontEdge, kSlantedSideEdge, kLowUprightEdge}), 0, 0, 3, 1},
      {"a small fillet that runs into two large ones",
       Fillet(Fillet(Wedge(), 1.5, {kSlantedSideEdge, kLowUprightEdge}), 1, {kSlantedFrontEdge}), 4, 1, 0, 0},
      {"a fillet that turns far, its end below another",
       Fillet(Fillet(HollowBlock(), 1.5, {{20, 15, -10}}), 1, {{-15, 15, 0}}), 4, 0, 0, 0},
      {"a fillet, but not the free-form face that goes on from its end", FilletWithNose(), 1, 0, 0, 0},
      {"both rims of a hole in a thin plate, not the wall between them",
       Chamfer(Plate(3) - Drill(6, 10), 1, {{0, 3, 0}, {0, 3, -3}}), 0, 0, 2, 0},
      {"four upright edges, not the top and bottom between them",
       Chamfer(kBlock, 3, {{20, 15, -5}, {20, -15, -5}, {-20, 15, -5}, {-20, -15, -5}}), 0, 0, 4, 0},
      {"both ends of a pin", Chamfer(Cylinder(8, 20), 1, {{0, 4, 0}, {0, 4, -20}}), 0, 0, 2, 0},
      {"the end of a pin that was cut off", Chamfer(Cylinder(8, 40) - Block(30, 50, 10).At(3, 7), 1, {{0, 4, -10}}), 0,
       0, 1, 0},
      {"two chamfers that meet in an inner corner, with the piece that the second cuts off",
       Chamfer(Chamfer(kBlock - Block(20, 15, 50).At(-10, -7.5, 10), 1, {{-10, 0, 0}}), 1, {{0, -8, 0}}), 0, 0, 3, 0},
      {"a short chamfer above a recess, farther from the top in its mitre than in its spring",
       Chamfer(Block(11, 30, 20), 3, {kFrontEdge, {5.5, -15, -10}}) - Block(20, 10, 40).At(-7.5, -17.8, 10), 0, 0, 1,
       0},
      {"two chamfers in a row", Chamfer(Chamfer(kBlock, 4, {kFrontEdge}), 1, {{0, -11, 0}}), 0, 0, 2, 0},
      {"no sides of an octagon",
       Chamfer(Block(14, 14, 30), octagon, {{7, 7, -5}, {7, -7, -5}, {-7, 7, -5}, {-7, -7, -5}}), 0, 0, 0, 0},
      {"no sides between the chamfers of a bar",
       Chamfer(Chamfer(Block(14, 14, 30), 5, {{7, 7, -5}, {-7, -7, -5}}), 3, {{7, -7, -5}}), 0, 0, 3, 0},
      {"no side between a slanted face and its own bevelled edge",
       Chamfer(Chamfer(kBlock, 12, {kFrontEdge}), 0.5, {{0, -15, -20}}), 0, 0, 1, 0},
      {"no side between its bevelled edge and an undercut",
       Chamfer(kBlock - Block(100, 100, 50).Facing(0, std::cos(0.15), std::sin(0.15)).At(0, -15, -6), 0.5,
               {kFrontEdge}),
       0, 0, 1, 0},
      {"the six corners of a nut that were turned off", Hexagon(30, 10) - (Block(60, 60, 5) - Cone(30, 50, 5)), 0, 0, 6,
       0},
      {"the six edges of a socket that were sunk, one in two halves",
       Plate(10) - Hexagon(10, 8) - Cone(10 * kAcrossCorners, 10 * kAcrossCorners - 10, 5), 0, 0, 7, 0},
      {"no round end of a slot, though split", PlateWithSplitSlot(), 0, 0, 0, 0},
      {"no boss and no hole", Plate(10) + Cylinder(20, 10).At(0, 0, 10) - Drill(6, 30).At(0, 0, 10), 0, 0, 0, 0},
  };
  for (const auto& c : cases) {
    const Blends found(c.part);
    EXPECT_TRUE(found.outcome.ok()) << c.what;
    EXPECT_EQ(found.Count(CflGeomType::ConstEdgeFillet), c.fillets) << c.what;
    EXPECT_EQ(found.Count(CflGeomType::VertexFillet), c.cornerFillets) << c.what;
    EXPECT_EQ(found.Count(CflGeomType::EdgeChamfer), c.chamfers) << c.what;
    EXPECT_EQ(found.Count(CflGeomType::VertexChamfer), c.cornerChamfers) << c.what;
    EXPECT_EQ(found.Count(CflGeomType::VariableEdgeFillet), 0) << c.what;
    EXPECT_TRUE(IsClean(found.body)) << c.what;
  }
}

TEST(CflRecognition, FilletsHaveSignedRadii) {
  const Part boss = Plate(10) + Cylinder(20, 10).At(0, 0, 10);
  // Its root is rounded, and where it touches the front wall the edge between the two runs out.
  const Part flare = Cylinder(24, 2).At(0, -5, 2) - Torus(12, 2).At(0, -5, 2);
  // The tower has radius 10 and its axis at y = -5, so it touches the front wall at y = -15. The
  // flare at its root would stick out to y = -17, and the last cut trims it flush with the wall.
  const Part tower = Plate(10, 40, 30) + Cylinder(20, 10).At(0, -5, 10) + flare - Block(60, 20, 60).At(0, -25, 30);
  const struct {
    const char* what;
    Part part;
    FRPosition face;
    // Positive where the blend rounds an outer edge, negative where it fills an inner one.
    double radius;
  } cases[] = {
      {"along a straight edge", Fillet(kBlock, 3, {kFrontEdge}), {0, -14, -1}, 3},
      {"around a boss", Fillet(boss, 2, {{0, 10, 10}}), {0, 9.5, 9.5}, 2},
      {"at the root of a boss", Fillet(boss, 2, {{0, 10, 0}}), {0, 10.5, 0.5}, -2},
      {"where it runs out between two larger ones, over the corner of the block",
       Fillet(Fillet(kBlock, 2, {kUprightEdge, kSideEdge}), 1.5, {kFrontEdge}),
       {20, -15, 0},
       1.5},
      {"where it runs out in a tip", Fillet(tower, 1.5, {{-18, -15, 0}}), {-7, -14.6, -0.4}, 1.5},
  };
  for (const auto& c : cases) {
    const Blends found(c.part);
    const CflFeature* feature = found.At(c.face);
    ASSERT_TRUE(feature) << c.what;
    const auto* fillet = dynamic_cast<const CflConstEdgeFillet*>(feature->GetGeom());
    ASSERT_TRUE(fillet) << c.what;
    EXPECT_NEAR(fillet->GetRadius(), c.radius, 1e-3) << c.what;
  }
}

TEST(CflRecognition, CornerHasTheRadiusThatGoesOnRoundIt) {
  // The blends that meet here differ, 1.5 on the upright edge and 3.5 along the front, so the
  // expected radius tells which of them the corner follows.
  const Blends found(Fillet(Fillet(kBlock, 1.5, {kUprightEdge}), 3.5, {kFrontEdge}));
  ASSERT_EQ(found.Count(CflGeomType::VertexFillet), 1);
  const auto corner = std::find_if(found.features.begin(), found.features.end(), [](const CflFeature* feature) {
    return feature->GetGeom()->GetType() == CflGeomType::VertexFillet;
  });
  // The count asserted above means that the search found something, and the type it looked for
  // makes the cast valid.
  EXPECT_NEAR(static_cast<const CflVertexFillet*>((*corner)->GetGeom())->GetRadius(), 3.5, 1e-3);
}

TEST(CflRecognition, VaryingRadiiAreSampledAlongTheEdge) {
  const Part boss = Plate(10) + Cylinder(20, 10).At(0, 0, 10);
  const struct {
    const char* what;
    Part part;
    // In signed terms, so for the concave root of the boss the smallest is -4. Its radii 2, 4, 2,
    // 4, 2 are equal at the start and halfway round, where a look at just these two places would
    // take it for constant.
    double smallest, largest;
  } cases[] = {
      {"straight", Rounded(kBlock, {{kUprightEdge, {3, 1}}}), 1, 3},
      {"closed, alike where it starts and in its middle", Rounded(boss, {{{0, 10, 0}, {2, 4, 2, 4, 2}}}), -4, -2},
  };
  for (const auto& c : cases) {
    const Blends found(c.part);
    ASSERT_EQ(found.features.Count(), 1) << c.what;
    const auto* fillet = dynamic_cast<const CflVariableEdgeFillet*>(found.features[0]->GetGeom());
    ASSERT_TRUE(fillet) << c.what;
    const double* radii = fillet->GetRadiusSamples();
    // Needs at least one sample, as both results are dereferenced below.
    const auto range = std::minmax_element(radii, radii + fillet->GetNumSamples());
    EXPECT_NEAR(*range.first, c.smallest, 0.3) << c.what;
    EXPECT_NEAR(*range.second, c.largest, 0.3) << c.what;
  }
}

TEST(CflRecognition, ChamfersHaveWidthAndAngles) {
  const Blends found(Chamfer(kBlock, 2, {kFrontEdge}));
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(found.At({0, -14, -1})->GetGeom());
  ASSERT_TRUE(chamfer);
  // The width is measured across the sloping face: a setback of 2 on both sides gives 2.83.
  EXPECT_NEAR(chamfer->GetWidth(), 2 * std::sqrt(2), 1e-9);
  EXPECT_NEAR(chamfer->GetAngle1(), FR_PI / 4, 1e-9);
  EXPECT_NEAR(chamfer->GetAngle2(), FR_PI / 4, 1e-9);
}

TEST(CflRecognition, TurnedBevelsHaveTheAnglesOfTheirCone) {
  // The cone widens from radius 11 to 16 over a depth of 5, which is 45 degrees. It cuts only the
  // corners of the bar, since the middles of its sides are 10 from the axis.
  const Blends found(Block(20, 20, 30) - (Block(60, 60, 5) - Cone(22, 32, 5)));
  const auto* corner = dynamic_cast<const CflEdgeChamfer*>(found.At({8.4, 8.4, -0.9})->GetGeom());
  ASSERT_TRUE(corner);
  EXPECT_NEAR(corner->GetAngle1(), FR_PI / 4, 1e-9);
  EXPECT_NEAR(corner->GetAngle2(), FR_PI / 4, 1e-9);
  // A corner of the bar is 14.14 from the axis and the cone begins at 11. The bevel thus runs 3.14
  // outwards and as much downwards, which is 4.44 along the slope.
  EXPECT_NEAR(corner->GetWidth(), (10 * std::sqrt(2) - 11) * std::sqrt(2), 1e-4);
}

TEST(CflRecognition, HostsSayWhatElseIsAChamfer) {
  // kUsual is read from fresh controls, so the rows that use it keep the default limit.
  const double kSharp = 2.6, kUsual = CflChamferControls().GetMaxAngle();
  const struct {
    const char* what;
    Part part;
    double maxAngle;
    // Whether the long edges of a chamfer must be parallel. It alone decides the two rows with the
    // tapering bevel.
    bool areParallel;
    int chamfers;
  } cases[] = {
      {"on an edge of 60 degrees",
       Chamfer(kBlock - Block(100, 100, 50).Facing(0, std::sqrt(0.75), 0.5).At(0, -15, 0), 1, {{0, -15, 0}}), kSharp,
       true, 1},
      {"no mitres between the chamfers of a slab", MitredSlab(), kSharp, false, 12},
      {"one that tapers", DraftedBlock(), kUsual, false, 1},
      {"none that tapers", DraftedBlock(), kUsual, true, 0},
  };
  for (const auto& c : cases) {
    // Made anew for each row, so that no setting carries over to the next.
    CflChamferControls controls;
    controls.SetMaxAngle(c.maxAngle);
    controls.SetParrallelSpringsCheck(c.areParallel);
    AFRList<CflFeature*> features;
    EXPECT_TRUE(CflRecognizeChamfers(c.part.Body(), features, &controls).ok());
    EXPECT_EQ(features.Count(), c.chamfers) << c.what;
    CflDeleteFeatures(features);
  }
}

TEST(CflRecognition, ConstantAngleHoldsRoundACorner) {
  CflChamferControls controls;
  controls.SetConstantAngleChamferFlag(1);
  // The rounded corner makes the top rim smooth, so a chamfer begun on the front edge goes on
  // round the arc and along the right side.
  const MOD_BODY body = Chamfer(Fillet(kBlock, 5, {kUprightEdge}), 1, {kFrontEdge});
  AFRList<CflFeature*> features;
  EXPECT_TRUE(CflRecognizeChamfers(body, features, &controls).ok());
  EXPECT_EQ(features.Count(), 3) << "two sides and the arc between them";
  CflDeleteFeatures(features);
}
