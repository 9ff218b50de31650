#include <gtest/gtest.h>

#include "fr/profiles.h"
#include "tests/solids.h"

namespace {

/// The feature whose walls and floor stand at these points. Its mouth is the plate's top.
FRUtilPocketFeature Pocket(const MOD_BODY& body, std::initializer_list<FRPosition> walls, const FRPosition& floor,
                           const FRPosition& top) {
  AFREntList<FRFACE> shell, ends, shared;
  for (const FRPosition& wall : walls) shell.AddUnique(FaceAt(body, wall));
  ends.Append(FaceAt(body, floor));
  shared.Append(FaceAt(body, top));
  FRUtilPocketFeature feature;
  feature.SetCreatedShellFaces(shell);
  feature.SetCreatedEndFaces(ends);
  feature.SetSharedEndFaces(shared);
  return feature;
}

Part TaperedPocket(double degrees) {
  const double inset = 6 * std::tan(degrees * FR_PI / 180);
  return Plate(10) - (inset > 0 ? Part(Cone(20, 20 - 2 * inset, 6)) : Part(Drill(20, 6)));
}

}  // namespace

TEST(PocketParameters, AxisAndDepth) {
  const struct {
    const char* what;
    Part part;
    std::initializer_list<FRPosition> walls;
    FRPosition floor;
    double depth;
  } cases[] = {
      {"rectangular",
       Plate(10) - Block(30, 20, 6),
       {{15, 0, -3}, {0, 10, -3}, {-15, 0, -3}, {0, -10, -3}},
       {0, 0, -6},
       6},
      {"round", Plate(10) - Drill(20, 6), {{10, 0, -3}}, {0, 0, -6}, 6},
      {"drafted", TaperedPocket(5), {{9.7, 0, -3}}, {0, 0, -6}, 6},
      {"round with a pointed floor, down to its shoulder",
       Plate(20) - Drill(20, 6).Pointed(90),
       {{10, 0, -3}},
       {5, 0, -11},
       6},
  };
  const FRPocketParameterizer parameterizer;
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    const FRUtilPocketFeature feature = Pocket(body, c.walls, c.floor, {40, 20, 0});
    FRUnitVector axis;
    double depth = 0;
    FRPosition low, high;
    ASSERT_TRUE(parameterizer.GetPocketAxis(&feature, &axis)) << c.what;
    EXPECT_NEAR(axis.z(), -1, 1e-9) << c.what;
    ASSERT_TRUE(parameterizer.GetPocketDepth(&feature, axis, depth, &low, &high)) << c.what;
    EXPECT_NEAR(depth, c.depth, 1e-6) << c.what;
    EXPECT_GE((high - low) % FRVector(axis), 0) << c.what;
  }
  FRUnitVector axis;
  double depth = 1;
  EXPECT_FALSE(parameterizer.GetPocketAxis(nullptr, &axis));
  EXPECT_FALSE(parameterizer.GetPocketDepth(nullptr, FRZAxis, depth));
}

TEST(PocketParameters, HostsMeasureDepthTheirOwnWay) {
  struct Own : FRPocketParameterizer {
    using FRPocketParameterizer::CheckShellFaceEndFaceAngle;
    using FRPocketParameterizer::GetDistanceBetweenPlanarEndFaces;
  } own;
  const MOD_BODY body = Plate(10) - Block(30, 20, 6) - Drill(6, 8).At(30, 15).Pointed(90);
  AFREntList<FRFACE> ends, walls;
  for (const FRPosition& point : {FRPosition{0, 0, -6}, FRPosition{40, 20, 0}}) ends.Append(FaceAt(body, point));
  for (const FRPosition& point : {FRPosition{15, 0, -3}, FRPosition{-15, 0, -3}}) walls.Append(FaceAt(body, point));
  FRPosition low, high;
  double depth = 7;
  EXPECT_FALSE(own.GetDistanceBetweenPlanarEndFaces(ends, walls, FRZAxis, depth, &low, &high));
  EXPECT_EQ(depth, 7) << "only a larger one replaces it";
  depth = 0;
  EXPECT_TRUE(own.GetDistanceBetweenPlanarEndFaces(ends, walls, FRZAxis, depth, &low, &high));
  EXPECT_NEAR(depth, 6, 1e-9);
  EXPECT_NEAR(low.z(), -6, 1e-9);
  ends.Append(FaceAt(body, {32, 15, -9}));
  EXPECT_FALSE(own.GetDistanceBetweenPlanarEndFaces(ends, walls, FRZAxis, depth, &low, &high));
  EXPECT_EQ(depth, 0) << "an end that isn't flat";
  EXPECT_TRUE(own.CheckShellFaceEndFaceAngle(walls, ends));
  walls.Append(ends[1]);  // looks the same way as the ends
  EXPECT_TRUE(own.CheckShellFaceEndFaceAngle(walls, ends));
  walls.Append(FaceAt(body, {0, 0, -10}));
  EXPECT_FALSE(own.CheckShellFaceEndFaceAngle(walls, ends)) << "leaning to both sides";
}

TEST(PocketParameters, Draft) {
  for (const double degrees : {0.0, 5.0}) {
    const MOD_BODY body = TaperedPocket(degrees);
    const FRUtilPocketFeature feature = Pocket(body, {{9.9, 0, -3}}, {0, 0, -6}, {40, 20, 0});
    FRPocketTaperInfo taper;
    ASSERT_TRUE(FRPocketParameterizer().GetPocketTaperInfo(&feature, FRZAxis, &taper));
    EXPECT_TRUE(taper.IsUniformDraft());
    EXPECT_NEAR(taper.GetUniformDraftAngle(), degrees * FR_PI / 180, 1e-6);
    const FRPocketTaperInfo copy(taper);
    EXPECT_EQ(copy.GetFaceTaperInfoList().Count(), 1);
    EXPECT_NE(copy.GetFaceTaperInfoList()[0], taper.GetFaceTaperInfoList()[0]) << "each owns its records";
  }
}

TEST(PocketParameters, SectionKnowsItsWalls) {
  const struct {
    const char* what;
    Part part;
    std::initializer_list<FRPosition> walls;
    double area;
  } cases[] = {
      {"rectangle", Plate(10) - Block(30, 20, 6), {{15, 0, -3}, {0, 10, -3}, {-15, 0, -3}, {0, -10, -3}}, 600},
      {"rounded slot",
       Plate(10) - Block(20, 10, 6) - Drill(10, 6).At(10, 0) - Drill(10, 6).At(-10, 0),
       {{13.5, 3.57, -3}, {13.5, -3.57, -3}, {0, 5, -3}, {-15, 0, -3}, {0, -5, -3}},
       200 + 25 * FR_PI},
      {"circle", Plate(10) - Drill(20, 6), {{10, 0, -3}}, 100 * FR_PI},
      {"rounded corners",
       Plate(10) - Fillet(Block(30, 20, 6), 4, {{15, 10, -3}, {15, -10, -3}, {-15, 10, -3}, {-15, -10, -3}}),
       {{15, 0, -3},
        {0, 10, -3},
        {-15, 0, -3},
        {0, -10, -3},
        {13.83, 8.83, -3},
        {13.83, -8.83, -3},
        {-13.83, 8.83, -3},
        {-13.83, -8.83, -3}},
       600 - (4 - FR_PI) * 16},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    const FRUtilPocketFeature feature = Pocket(body, c.walls, {0, 0, -6}, {40, 20, 0});
    MOD_BODY sheet;
    FRMap<FREDGE, FRFACE> wallOfEdge;
    ASSERT_TRUE(FRPocketParameterizer().CreateProfileSheetBody(&feature, {0, 0, -3}, FRZAxis, sheet, wallOfEdge))
        << c.what;
    EXPECT_NEAR(sheet.face().area(1e-6), c.area, 1e-4) << c.what;
    EXPECT_EQ(wallOfEdge.Count(), int(c.walls.size())) << c.what;
    for (const auto& [edge, wall] : wallOfEdge)
      EXPECT_TRUE(MOD_FACE(wall).isOnFace(MOD_EDGE(edge).mid_pos())) << c.what;
    sheet.delete_body();
  }
}

TEST(SweepParameters, TellGrooves) {
  const MOD_BODY slot = Plate(10) - Block(10, 200, 4), ring = Cylinder(40, 40) - (Torus(20, 3).At(0, 0, -20));
  FRSweepParameterizer sweep;
  MOD_EDGE along;
  double draft = -1;
  FRUnitVector axis;
  AFREntList<FRFACE> walls;
  for (const FRPosition& point : {FRPosition{5, 0, -2}, FRPosition{0, 0, -4}, FRPosition{-5, 0, -2}})
    walls.Append(FaceAt(slot, point));
  FRUtilPocketFeature feature;
  feature.SetCreatedShellFaces(walls);
  ASSERT_TRUE(sweep.GetGrooveParameters(&feature, along, &draft, &axis));
  EXPECT_TRUE(parallel(along.end_pos() - along.start_pos(), FRYAxis));
  EXPECT_EQ(draft, 0);

  walls.Clear();
  walls.Append(FaceAt(ring, {17, 0, -20}));
  feature.SetCreatedShellFaces(walls);
  EXPECT_TRUE(sweep.GetGrooveParameters(&feature, along, nullptr, nullptr)) << "round a shaft";
  EXPECT_FALSE(sweep.GetGrooveParameters(nullptr, along, nullptr, nullptr));
}

TEST(SweepParameters, GrooveRoundAShaftMayComeInPieces) {
  const Part shaft = Cylinder(40, 40);
  const struct {
    const char* what;
    Part part;
  } cases[] = {
      {"square", shaft - (Cylinder(50, 5) - Cylinder(34, 5)).At(0, 0, -17.5)},
      {"round", shaft - Torus(20, 3).At(0, 0, -20)},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = InHalves(c.part);
    MODENT_LIST faces;
    body.all_faces(faces);
    AFREntList<FRFACE> walls;
    for (const MOD_FACE face : faces)
      if (std::abs(face.get_point_on_face().z() + 20) < 3.5) walls.Append(face);
    FRUtilPocketFeature groove;
    groove.SetCreatedShellFaces(walls);
    MOD_EDGE along;
    EXPECT_TRUE(FRSweepParameterizer().GetGrooveParameters(&groove, along, nullptr, nullptr)) << c.what;
    EXPECT_GT(along.length(), 50) << c.what << ", half way round the shaft";
  }
}

TEST(SweepParameters, SectionOfARoundGrooveIsCutAtItsRims) {
  constexpr double kRadius = 5;
  for (const double above : {0.0, 2.0}) {  // the surface
    const MOD_BODY body = Plate(10) - Cylinder(2 * kRadius, 200).Facing(0, 1, 0).At(0, 100, above);
    AFREntList<FRFACE> walls;
    walls.Append(FaceAt(body, {0, 0, above - kRadius}));
    FRUtilPocketFeature groove;
    groove.SetCreatedShellFaces(walls);
    AFREntList<FREDGE> edges;
    const double half = std::sqrt(kRadius * kRadius - above * above), turn = 2 * std::acos(above / kRadius);
    MOD_BODY sheet;
    ASSERT_TRUE(FRSweepParameterizer().CreateProfileSheetBody(&groove, edges, {half, 30, 0}, FRYAxis, sheet, 1));
    EXPECT_NEAR(sheet.face().area(1e-6), kRadius * kRadius / 2 * (turn - std::sin(turn)), 1e-4) << above;
    sheet.delete_body();
  }
}

TEST(SweepParameters, SectionOfAnOpenSlot) {
  const MOD_BODY slot = Plate(10) - Block(10, 200, 4);
  AFREntList<FRFACE> walls;
  for (const FRPosition& point : {FRPosition{5, 0, -2}, FRPosition{0, 0, -4}, FRPosition{-5, 0, -2}})
    walls.Append(FaceAt(slot, point));
  FRUtilPocketFeature feature;
  feature.SetCreatedShellFaces(walls);
  for (const int method : {0, 1}) {
    AFREntList<FREDGE> edges;
    for (const FRPosition& point :
         {FRPosition{5, 0, -4}, FRPosition{5, 0, 0}, FRPosition{-5, 0, -4}, FRPosition{-5, 0, 0}})
      edges.Append(EdgeAt(slot, point));
    MOD_BODY sheet;
    ASSERT_TRUE(FRSweepParameterizer().CreateProfileSheetBody(&feature, edges, {5, 30, 0}, FRYAxis, sheet, method))
        << method;
    EXPECT_NEAR(sheet.face().area(1e-6), 40, 1e-6) << method;
    sheet.delete_body();
  }
}

TEST(SweepParameters, SectionOfAPocketByTheEdgesOfItsWalls) {
  const MOD_BODY body = Plate(10) - Block(30, 20, 6);
  const FRUtilPocketFeature pocket =
      Pocket(body, {{15, 0, -3}, {0, 10, -3}, {-15, 0, -3}, {0, -10, -3}}, {0, 0, -6}, {40, 20, 0});
  for (const int method : {0, 1}) {
    AFREntList<FREDGE> edges;
    for (const FRPosition& corner : {FRPosition{15, 10, -3}, {-15, -10, -3}, {15, -10, -3}, {-15, 10, -3}})
      edges.Append(EdgeAt(body, corner));
    MOD_BODY sheet;
    ASSERT_TRUE(FRSweepParameterizer().CreateProfileSheetBody(&pocket, edges, {15, 10, 0}, FRZAxis, sheet, method))
        << method;
    EXPECT_EQ(edges.Count(), 4) << method;
    EXPECT_NEAR(sheet.face().area(1e-6), 600, 1e-6) << method;
    sheet.delete_body();
  }
}
