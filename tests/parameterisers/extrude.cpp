#include <gtest/gtest.h>

#include <cmath>

#include "fr/parameterisers/extrude.h"
#include "tests/parameterisers/marked_blends.h"
#include "tests/solids.h"

namespace {

const std::initializer_list<FRPosition> kFloorEdges = {{20, 0, -8}, {-20, 0, -8}, {0, 15, -8}, {0, -15, -8}};
const std::initializer_list<FRPosition> kUprightEdges = {{20, 15, -4}, {-20, 15, -4}, {20, -15, -4}, {-20, -15, -4}};

/// The area of a strip through the middle of a disc.
double StripOfDisc(double radius, double width) {
  const double half = width / 2;
  return 2 * (half * std::sqrt(radius * radius - half * half) + radius * radius * std::asin(half / radius));
}

/// 6 wide and 40 along either plate.
Part BracketWithGusset() {
  const Part gusset = Block(60, 6, 50).Facing(1, 0, 1).At(-20, 0, 20) - Block(100, 100, 50).At(-90, 0, 50);
  return Plate(10) + Block(10, 60, 50).At(-45, 0, 50) + gusset;
}

bool MeasureBlindCut(const MOD_FACE& picked, TXPExtrudeFeature& feature) {
  feature.FeatType = TXP_BLIND;
  feature.ExtrudeType = TXP_CUT;
  const TXPExtrudeParameterizer parameterizer;
  return parameterizer.BuildChain(picked, TXP_BLIND, TXP_CUT, feature.FeatureFaces, feature.OtherFaces) &&
         parameterizer.ParameterizeFeature(&feature);
}

}  // namespace

TEST(ExtrudeParameterizer, TellsTheShapeBehindBlendsAtItsEnds) {
  const Part plate = Plate(20), pocket = plate - Block(40, 30, 8), window = plate - Block(40, 30, 20);
  const Part boss = plate + Block(40, 30, 8).At(0, 0, 8);
  const Part aboveAndInside = Block(120, 60, 18).At(0, -15, 10) - Block(40, 60, 8).At(40, -15) -
                              Block(40, 60, 8).At(-40, -15) - Block(120, 30, 8).At(0, -30);
  const struct {
    const char* what;
    Part part;
    FRPosition picked;
    TXPExtrudeFeatType feat_type;
    TXPExtrudeType type;
    double depth;
    int faces, bottom, top, shell;
  } cases[] = {
      {"a pocket from its floor", pocket, {0, 0, -8}, TXP_BLIND, TXP_CUT, 8, 5, 0, 0, 0},
      {"a pocket from a wall", pocket, {20, 0, -4}, TXP_BLIND, TXP_CUT, 8, 5, 0, 0, 0},
      {"a wall that goes on above the mouth",
       Block(100, 60, 30).At(0, 0, 10) - aboveAndInside,
       {0, 0, -8},
       TXP_BLIND,
       TXP_CUT,
       8,
       5,
       0,
       0,
       0},
      {"a boss from a wall", boss, {20, 0, 4}, TXP_BLIND, TXP_BOSS, 8, 5, 0, 0, 0},
      {"a window", window, {20, 0, -10}, TXP_THROUGH, TXP_CUT, 20, 4, 0, 0, 0},
      {"rounded corners", Fillet(pocket, 3, kUprightEdges), {0, 0, -8}, TXP_BLIND, TXP_CUT, 8, 9, 0, 0, 4},
      {"a rounded floor", Fillet(pocket, 2, kFloorEdges), {0, 0, -8}, TXP_BLIND, TXP_CUT, 8, 5, 4, 0, 0},
      {"a chamfered mouth",
       Chamfer(pocket, 1, {{20, 0, 0}, {-20, 0, 0}, {0, 15, 0}, {0, -15, 0}}),
       {0, 0, -8},
       TXP_BLIND,
       TXP_CUT,
       8,
       5,
       0,
       4,
       0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    const MarkedBlends blends(body);
    TXPExtrudeParameterizer parameterizer;
    TXPExtrudeFeature feature;
    feature.FeatType = c.feat_type;
    feature.ExtrudeType = c.type;
    ASSERT_TRUE(parameterizer.BuildChain(FaceAt(body, c.picked), c.feat_type, c.type, feature.FeatureFaces,
                                         feature.OtherFaces));
    EXPECT_EQ(feature.FeatureFaces.Count(), c.faces);
    ASSERT_TRUE(parameterizer.ParameterizeFeature(&feature));
    EXPECT_NEAR(feature.Depth, c.depth, 1e-9);
    const double area = 1200 - c.shell * (4 - FR_PI) / 4 * 9;  // rounded corners are part of the shape
    EXPECT_NEAR(VolumeOf(feature.FeatureSolid), area * c.depth, 1e-6);
    const bool pointsUp = feature.Axis % FRZAxis > 0;
    EXPECT_TRUE(c.feat_type == TXP_THROUGH || pointsUp == (c.type == TXP_BOSS));
    EXPECT_NEAR((feature.BottomPosition - feature.TopPosition) % feature.Axis, c.depth, 1e-9);
    EXPECT_NEAR(feature.TopProfileSheet.face().area(1e-6), area, 1e-6);
    EXPECT_NEAR(feature.BottomProfileSheet.face().area(1e-6), area, 1e-6);
    EXPECT_EQ(feature.BottomFillets.Count(), c.bottom);
    EXPECT_EQ(feature.TopFillets.Count(), c.top);
    EXPECT_EQ(feature.ShellFillets.Count(), c.shell);
  }
}

TEST(ExtrudeParameterizer, MeasuresTheWholeShapeDespiteOtherFeatures) {
  const Part plate = Plate(20), pocket = plate - Block(40, 30, 8), boss = plate + Block(40, 30, 8).At(0, 0, 8);
  const Part bar = Cylinder(40, 100);
  const double roundings = (4 - FR_PI) * 25;
  const Part pin = Cylinder(24, 20).At(0, 0, 20), half = Block(80, 80, 80);
  const Part pinInHalves = plate + (pin - half.At(0, 40, 40)) + (pin - half.At(0, -40, 40));
  const struct {
    const char* what;
    Part part;
    FRPosition picked;
    TXPExtrudeFeatType feat_type;
    TXPExtrudeType type;
    double depth, volume;
  } cases[] = {
      {"a drilled floor", pocket - Drill(6, 20).At(5, 5), {-15, 0, -8}, TXP_BLIND, TXP_CUT, 8, 9600},
      {"a drilled wall",
       pocket - Cylinder(4, 30).Facing(1, 0, 0).At(50, 0, -4),
       {0, 0, -8},
       TXP_BLIND,
       TXP_CUT,
       8,
       9600},
      {"a drilled boss", boss - Drill(6, 5).At(5, 5, 8), {-20, 0, 4}, TXP_BLIND, TXP_BOSS, 8, 9600},
      {"a tab with a large hole across",
       plate + Block(20, 3, 20).At(0, 0, 20) - Cylinder(12, 30).Facing(0, 1, 0).At(0, 15, 10),
       {8, 0, 20},
       TXP_BLIND,
       TXP_BOSS,
       20,
       1200},
      {"a pin in two halves with a slot across the seam",
       pinInHalves - Block(6, 4, 6).At(12, 0, 14),
       {0, 5, 20},
       TXP_BLIND,
       TXP_BOSS,
       20,
       FR_PI * 144 * 20},
      {"the same at the other seam",
       pinInHalves - Block(6, 4, 6).At(-12, 0, 14),
       {0, 5, 20},
       TXP_BLIND,
       TXP_BOSS,
       20,
       FR_PI * 144 * 20},
      {"a step", plate - Block(40, 60, 10).At(30, 0), {30, 0, -10}, TXP_BLIND, TXP_CUT, 10, 24000},
      {"a step with a leaning wall",
       plate - (Block(60, 60, 10).At(20, 0) - Block(400, 400, 50).Facing(3, 0, 1).At(10, 0, -10)),
       {30, 0, -10},
       TXP_BLIND,
       TXP_CUT,
       10,
       25000},
      {"a slot that is deeper than long",
       Plate(30) - Block(12, 10, 20).At(44, 0),
       {44, 0, -20},
       TXP_BLIND,
       TXP_CUT,
       20,
       2400},
      {"a V-groove, from one side",
       plate - (Block(100, 60, 10) - Block(400, 400, 50).Facing(0, 1, 1).At(0, 0, -10) -
                Block(400, 400, 50).Facing(0, -1, 1).At(0, 0, -10)),
       {0, 5, -5},
       TXP_BLIND,
       TXP_CUT,
       10 * std::sqrt(2),
       10000},
      {"a gusset", BracketWithGusset(), {-35, 3, 5}, TXP_BLIND, TXP_BOSS, 20 * std::sqrt(2), 4800},
      {"a gusset flush with the top of its wall",
       BracketWithGusset() - Block(200, 200, 50).At(0, 0, 90),
       {-35, 3, 5},
       TXP_BLIND,
       TXP_BOSS,
       20 * std::sqrt(2),
       4800},
      {"a boss inside", pocket + Block(10, 10, 8), {-15, 0, -8}, TXP_BLIND, TXP_CUT, 8, 9600},
      {"an open side", plate - Block(40, 30, 8).At(0, 15), {0, 10, -8}, TXP_BLIND, TXP_CUT, 8, 9600},
      {"an open slot with one leaning wall, bevelled all around",
       Chamfer(plate - (Block(200, 30, 8) - Block(400, 400, 50).Facing(0, -3, 1).At(0, 5, -8)), 1,
               {{50, -5, -8}, {50, -15, -4}, {50, 6.3, -4}, {-50, -5, -8}, {-50, -15, -4}, {-50, 6.3, -4}}),
       {0, -15, -4},
       TXP_BLIND,
       TXP_CUT,
       8,
       8 * 98 * (20 + 4 / 3.0)},
      {"a ring turned into a face",
       plate - (Cylinder(40, 5) - Cylinder(32, 5)),
       {18, 0, -5},
       TXP_BLIND,
       TXP_CUT,
       5,
       5 * FR_PI * (400 - 256)},
      {"unmarked roundings",
       Fillet(pocket, 5, kUprightEdges),
       {0, 0, -8},
       TXP_BLIND,
       TXP_CUT,
       8,
       8 * (1200 - roundings)},
      {"a mouth bevelled twice",
       Chamfer(Chamfer(pocket, 2, {{20, 0, 0}, {-20, 0, 0}, {0, 15, 0}, {0, -15, 0}}), 0.5,
               {{20, 0, -2}, {-20, 0, -2}, {0, 15, -2}, {0, -15, -2}}),
       {0, 0, -8},
       TXP_BLIND,
       TXP_CUT,
       8,
       9600},
      {"a window through a bar",
       bar - Block(30, 12, 60).Facing(1, 0, 0).At(30, 0, -50),
       {0, 6, -50},
       TXP_THROUGH,
       TXP_CUT,
       40,
       30 * StripOfDisc(20, 12)},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    TXPExtrudeFeature feature;
    feature.FeatType = c.feat_type;
    feature.ExtrudeType = c.type;
    const TXPExtrudeParameterizer parameterizer;
    ASSERT_TRUE(parameterizer.BuildChain(FaceAt(body, c.picked), c.feat_type, c.type, feature.FeatureFaces,
                                         feature.OtherFaces));
    ASSERT_TRUE(parameterizer.ParameterizeFeature(&feature));
    EXPECT_NEAR(feature.Depth, c.depth, 1e-6);
    EXPECT_NEAR(VolumeOf(feature.FeatureSolid), c.volume, 1e-6 * c.volume);
  }
}

TEST(ExtrudeParameterizer, EndsCutsAtTheSkinOfThePart) {
  const Part plate = Plate(20), shaft = Cylinder(40, 100).Facing(1, 0, 0).At(50, 0);
  const Part tube = Plate(60, 100, 100) - Drill(40, 60);
  const double half = StripOfDisc(20, 10) / 2;
  const struct {
    const char* what;
    Part part;
    FRPosition picked;
    double volume;
  } cases[] = {
      {"a keyway in a shaft", shaft - Block(30, 10, 10).At(0, 0, 24), {0, 0, 14}, 30 * (half - 140)},
      {"a keyway in a bore", tube - Block(10, 30, 30).At(0, 10, -20), {0, 25, -30}, 30 * (250 - half)},
      {"a slope",
       plate - Block(300, 100, 50).Facing(-1, 0, -5).At(0, 0, -5) - Block(20, 10, 12).At(10, 0),
       {10, 0, -12},
       10 * 20 * (7 + 3) / 2},
      {"a bevelled edge", Chamfer(plate, 4, {{0, 30, 0}}) - Block(20, 30, 8).At(0, 30), {0, 20, -8}, 20 * (15 * 8 - 8)},
      {"a rounded edge",
       Fillet(plate, 4, {{0, 30, 0}}) - Block(20, 30, 8).At(0, 30),
       {0, 20, -8},
       20 * (15 * 8 - (16 - 4 * FR_PI))},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    TXPExtrudeFeature feature;
    ASSERT_TRUE(MeasureBlindCut(FaceAt(body, c.picked), feature));
    EXPECT_NEAR(VolumeOf(feature.FeatureSolid), c.volume, 1e-6 * c.volume);
  }
}

TEST(ExtrudeParameterizer, KeepsToTheFloorWhereSomeEdgesAreBroken) {
  const Part shaft = Cylinder(40, 100).Facing(1, 0, 0).At(50, 0), step = Plate(20) - Block(40, 60, 10).At(30, 0);
  const Part flat = shaft - Block(30, 60, 20).At(0, 0, 36), atEnd = shaft - Block(30, 60, 20).At(35, 0, 36);
  const double segment = (FR_PI * 400 - StripOfDisc(20, 32)) / 2, across = std::sqrt(400 - 16 * 16);
  const struct {
    const char* what;
    Part part;
    FRPosition picked;
    double depth, volume;
  } cases[] = {
      {"a step, one side bevelled", Chamfer(step, 1, {{30, 30, -10}}), {30, 0, -10}, 10, 24000},
      {"a pocket with round corners and an open side, from a wall",
       Fillet(Plate(20) - Block(40, 30, 4).At(0, 15), 3, {{20, 0, -2}, {-20, 0, -2}}),
       {0, 0, -2},
       4,
       4800},
      {"a flat at the end of a shaft, one side bevelled",
       Chamfer(atEnd, 1, {{35, across, 16}}),
       {35, 0, 16},
       4,
       30 * segment},
      {"the same in halves", InHalves(atEnd), {35, 0, 16}, 4, 30 * segment},
      {"a flat, both sides rounded", Fillet(flat, 1, {{0, across, 16}, {0, -across, 16}}), {0, 0, 16}, 4, 30 * segment},
      {"the same with a flat opposite, in halves",
       InHalves(Fillet(flat - Block(30, 60, 20).At(0, 0, -16), 1,
                       {{0, across, 16}, {0, -across, 16}, {0, across, -16}, {0, -across, -16}})),
       {0, 0, 16},
       4,
       30 * segment},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    const MarkedBlends blends(body);
    TXPExtrudeFeature feature;
    ASSERT_TRUE(MeasureBlindCut(FaceAt(body, c.picked), feature));
    EXPECT_NEAR(feature.Depth, c.depth, 1e-6);
    EXPECT_NEAR(VolumeOf(feature.FeatureSolid), c.volume, 0.05 * c.volume);  // it may end where its walls do
  }
}

/// The bevels of blunt corners meet in patches that border on the top.
TEST(ExtrudeParameterizer, MeasuresAHexagonWithBevelsAllOver) {
  Part hexagon = Cylinder(60, 10);
  for (int side = 0; side < 6; ++side) {
    const double x = std::cos(side * FR_PI / 3), y = std::sin(side * FR_PI / 3);
    hexagon = hexagon - Block(100, 100, 50).Facing(-x, -y, 0).At(15 * x, 15 * y);
  }
  const MOD_BODY body = Chamfer(Plate(20) + hexagon.At(0, 0, 10), 0.5);
  const MarkedBlends blends(body);
  TXPExtrudeFeature feature;
  feature.FeatType = TXP_BLIND;
  feature.ExtrudeType = TXP_BOSS;
  const TXPExtrudeParameterizer parameterizer;
  ASSERT_TRUE(parameterizer.BuildChain(FaceAt(body, {0, 0, 10}), TXP_BLIND, TXP_BOSS, feature.FeatureFaces,
                                       feature.OtherFaces));
  ASSERT_TRUE(parameterizer.ParameterizeFeature(&feature));
  const double area = 2 * std::sqrt(3) * 15 * 15;
  EXPECT_NEAR(VolumeOf(feature.FeatureSolid), 10 * area, 0.01 * area);
}

TEST(ExtrudeParameterizer, MeasuresGivenFacesThatAreOpen) {
  const Part plate = Plate(20), neck = Block(100, 10, 4), wide = Block(100, 20, 6).At(0, 0, -4);
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> faces, around;
    TXPExtrudeFeatType feat_type;
    TXPExtrudeType type;
    double depth, volume;
  } cases[] = {
      {"a slot that is wider below, along its length",
       plate - neck - wide,
       {{0, 5, -2}, {0, -5, -2}, {0, 7, -4}, {0, -7, -4}, {0, 10, -7}, {0, -10, -7}, {0, 0, -10}},
       {{0, 20, 0}, {0, -20, 0}, {50, 0, -15}, {-50, 0, -15}},
       TXP_THROUGH,
       TXP_CUT,
       100,
       100 * (40 + 120)},
      {"a gusset between two plates, across its width",
       BracketWithGusset(),
       {{-35, 3, 5}, {-20, 0, 20}, {-35, -3, 5}},
       {{0, 0, 0}, {-40, 10, 20}},
       TXP_BLIND,
       TXP_BOSS,
       6,
       6 * 40 * 40 / 2},
      {"a round groove, along its length",
       plate - Cylinder(10, 100).Facing(1, 0, 0).At(50, 0, 2),
       {{0, 2, 2 - std::sqrt(21)}, {0, -2, 2 - std::sqrt(21)}},
       {{0, 20, 0}, {0, -20, 0}, {50, 0, -15}, {-50, 0, -15}},
       TXP_THROUGH,
       TXP_CUT,
       100,
       100 * (25 * std::acos(0.4) - 2 * std::sqrt(21))},
      {"a pin under a round head, as high as its wall",
       plate + Cylinder(20, 8).At(0, 0, 8) + Sphere(20).At(0, 0, 8),
       {{10, 0, 4}},
       {{0, 25, 0}},
       TXP_THROUGH,
       TXP_BOSS,
       8,
       800 * FR_PI},
      {"a pocket with a low boss in a corner",
       plate - Block(40, 30, 8) + Block(10, 10, 4).At(15, 10, -4),
       {{0, 0, -8}, {20, 0, -4}, {-20, 0, -4}, {0, 15, -4}, {0, -15, -4}},
       {{0, 20, 0}},
       TXP_BLIND,
       TXP_CUT,
       8,
       9600},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    TXPExtrudeFeature feature;
    feature.FeatType = c.feat_type;
    feature.ExtrudeType = c.type;
    feature.FeatureFaces = FacesAt(body, c.faces);
    feature.OtherFaces = FacesAt(body, c.around);
    ASSERT_TRUE(TXPExtrudeParameterizer().ParameterizeFeature(&feature));
    EXPECT_NEAR(feature.Depth, c.depth, 1e-6);
    EXPECT_NEAR(VolumeOf(feature.FeatureSolid), c.volume, 1e-6 * c.volume);
  }
}

TEST(ExtrudeParameterizer, FindsWhatLiesAroundTheGivenFaces) {
  const MOD_BODY body = Plate(20) - Block(40, 30, 8);
  TXPExtrudeFeature pocket;
  pocket.FeatType = TXP_BLIND;
  pocket.ExtrudeType = TXP_CUT;
  pocket.FeatureFaces = FacesAt(body, {{0, 0, -8}, {20, 0, -4}, {-20, 0, -4}, {0, 15, -4}, {0, -15, -4}});
  ASSERT_TRUE(TXPExtrudeParameterizer().ParameterizeFeature(&pocket));
  EXPECT_NEAR(pocket.Depth, 8, 1e-9);
  EXPECT_EQ(pocket.SupportFaces.Count(), 1);
}

TEST(ExtrudeParameterizer, MeasuresASlotWhoseFloorIsDivided) {
  const MOD_BODY body = Plate(20) - Block(100, 30, 8) + Block(4, 30, 4).At(20, 0, -4);
  TXPExtrudeFeature slot;
  slot.FeatType = TXP_BLIND;
  slot.ExtrudeType = TXP_CUT;
  for (const FRPosition& point : {FRPosition(0, 0, -8), {40, 0, -8}, {0, 15, -2}, {0, -15, -2}})
    slot.FeatureFaces.Append(FaceAt(body, point));
  for (const FRPosition& point : {FRPosition(0, 20, 0), {0, -20, 0}, {50, 0, -15}, {-50, 0, -15}})
    slot.OtherFaces.Append(FaceAt(body, point));
  ASSERT_TRUE(TXPExtrudeParameterizer().ParameterizeFeature(&slot));
  EXPECT_NEAR(slot.Depth, 8, 1e-9);
  EXPECT_NEAR(VolumeOf(slot.FeatureSolid), 8 * 3000, 1e-6);
}

TEST(ExtrudeParameterizer, MeasuresPocketsWhoseRoundingsLeaveNoWall) {
  const Part straight = Block(40, 30, 8).At(0, 0, 5);
  const Part leaning = Block(60, 30, 8).At(0, 0, 5) - Block(100, 100, 50).Facing(-3, 0, 1).At(20, 0, -3) -
                       Block(100, 100, 50).Facing(3, 0, 1).At(-20, 0, -3);
  const struct {
    const char* what;
    Part tool;
    double volume;
  } cases[] = {
      {"on all sides", Fillet(straight, 3, {{20, 0, -3}, {-20, 0, -3}, {0, 15, -3}, {0, -15, -3}}), 3 * 1200},
      {"between leaning walls", Fillet(leaning, 3, {{0, 15, -3}, {0, -15, -3}}), 3 * 30 * 41},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = Plate(20) - c.tool;
    const MarkedBlends blends(body);
    TXPExtrudeFeature feature;
    feature.FeatType = TXP_BLIND;
    feature.ExtrudeType = TXP_CUT;
    const TXPExtrudeParameterizer parameterizer;
    ASSERT_TRUE(parameterizer.BuildChain(FaceAt(body, {0, 0, -3}), TXP_BLIND, TXP_CUT, feature.FeatureFaces,
                                         feature.OtherFaces));
    ASSERT_TRUE(parameterizer.ParameterizeFeature(&feature));
    EXPECT_NEAR(feature.Depth, 3, 1e-6);
    EXPECT_NEAR(VolumeOf(feature.FeatureSolid), c.volume, 1e-6 * c.volume);
    for (const CflFeature* blend : feature.BottomFillets) EXPECT_EQ(blend->GetTreeData()->GetEdgeFeatures().Count(), 1);
  }
}

/// As in letters: without their roundings these walls would never meet.
TEST(ExtrudeParameterizer, MeasuresAnSWithRoundEnds) {
  const Part ring = Cylinder(40, 8) - Cylinder(28, 8), end = Cylinder(6, 8), half = Block(100, 50, 8);
  const Part above = (ring - half.At(0, -25)).At(-17, 0), below = (ring - half.At(0, 25)).At(17, 0);
  const MOD_BODY body = Plate(20) - (above + below + end.At(-34, 0) + end.At(34, 0));
  const MarkedBlends blends(body);
  TXPExtrudeFeature slot;
  slot.FeatType = TXP_BLIND;
  slot.ExtrudeType = TXP_CUT;
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_FACE face : faces)
    if (face.get_point_on_face().z() == -8) slot.FeatureFaces.Append(face);
  for (const MOD_FACE face : faces)
    if (!face.is_planar()) slot.FeatureFaces.Append(face);
  ASSERT_TRUE(TXPExtrudeParameterizer().ParameterizeFeature(&slot));
  EXPECT_NEAR(VolumeOf(slot.FeatureSolid), 8 * (204 + 9) * FR_PI, 1e-3);
}

TEST(ExtrudeParameterizer, RefusesABossThatIsMostlyAir) {
  const struct {
    const char* what;
    Part part;
    FRPosition picked;
  } cases[] = {
      {"a channel", Block(100, 60, 55).At(0, 0, 50) - Block(95, 60, 50).At(2.5, 0, 50), {0, 0, -5}},
      {"a plate whose bevelled corners would go on as its sides",
       Chamfer(Plate(10, 200) + Block(10, 60, 40).At(-95, 0, 40), 20, {{100, 30, -5}, {100, -30, -5}}),
       {100, 0, -5}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    TXPExtrudeFeature feature;
    feature.FeatType = TXP_BLIND;
    feature.ExtrudeType = TXP_BOSS;
    const TXPExtrudeParameterizer parameterizer;
    parameterizer.BuildChain(FaceAt(body, c.picked), TXP_BLIND, TXP_BOSS, feature.FeatureFaces, feature.OtherFaces);
    EXPECT_FALSE(parameterizer.ParameterizeFeature(&feature));
    EXPECT_TRUE(feature.FeatureSolid.isNULL());
  }
}

TEST(ExtrudeParameterizer, FindsAPocketThatIsAllRoundings) {
  const Part tool =
      Fillet(Fillet(Block(40, 30, 10).At(0, 0, 8), 4, {{20, 15, 3}, {-20, 15, 3}, {20, -15, 3}, {-20, -15, 3}}), 3,
             {{0, 15, -2}});
  const MOD_BODY body = Plate(20) - tool;
  TXPExtrudeParameterizer parameterizer;
  parameterizer.SetCFLRecognitionFlag(1);
  TXPExtrudeFeature feature;
  ASSERT_TRUE(
      parameterizer.BuildChain(FaceAt(body, {0, 0, -2}), TXP_BLIND, TXP_CUT, feature.FeatureFaces, feature.OtherFaces));
  EXPECT_EQ(feature.FeatureFaces.Count(), 1);
  EXPECT_EQ(feature.OtherFaces.Count(), 1);
}

TEST(ExtrudeParameterizer, ForgetsFormerMeasuresWhenItRefuses) {
  TXPExtrudeFeature feature;
  feature.Depth = 5;
  EXPECT_FALSE(TXPExtrudeParameterizer().ParameterizeFeature(&feature));
  EXPECT_EQ(feature.Depth, 0);
}

TEST(ExtrudeFeature, FreesTheBodiesThatACopyReplaces) {
  TXPExtrudeFeature feature, other;
  feature.FeatureSolid = Block(1, 1, 1).Body();
  other.FeatureSolid = Block(2, 2, 2).Body();
  const MOD_BODY replaced = other.FeatureSolid;
  other = feature;
  EXPECT_FALSE(replaced.is_live());
  EXPECT_NEAR(VolumeOf(other.FeatureSolid), 1, 1e-9);
  EXPECT_TRUE(feature.FeatureSolid.is_live());
}

TEST(ExtrudeFeature, KeepsItsMembersUnderBothNames) {
  TXPExtrudeFeature feature;
  feature.m_Depth = 8;
  feature.m_FeatureSolid = Block(1, 1, 1).Body();
  const TXPExtrudeFeature copy = feature;
  feature.Depth = 5;
  EXPECT_EQ(feature.m_Depth, 5);
  EXPECT_EQ(copy.m_Depth, 8);
  const FRBODY solid = copy.m_FeatureSolid;
  EXPECT_EQ(solid, copy.FeatureSolid);
  EXPECT_NE(solid, feature.FeatureSolid);
}
