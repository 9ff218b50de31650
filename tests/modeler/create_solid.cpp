#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <gp_Elips.hxx>

#include "tests/modeler/shape_checks.h"
#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

TEST(CreateSolid, IsTheVolumeOfAFeature) {
  const Part block = Block(60, 40, 20);
  const Part rib = Fillet(block + Block(4, 20, 6).At(0, 0, 6), 1, {{2, 0, 0}, {-2, 0, 0}, {0, 10, 0}, {0, -10, 0}});
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> faces;
    double volume;
    int sides;
  } cases[] = {
      {"pocket", block - Block(20, 10, 5), {{10, 0, -2}, {-10, 0, -2}, {0, 5, -2}, {0, -5, -2}, {0, 0, -5}}, 1000, 6},
      {"boss", block + Cylinder(10, 8).At(0, 0, 8), {{5, 0, 4}, {0, 0, 8}}, 200 * FR_PI, 3},
      {"rib across the block",
       block + Block(4, 40, 6).At(0, 0, 6),
       {{2, 0, 3}, {-2, 0, 3}, {0, 0, 6}, {0, 20, 3}, {0, -20, 3}},
       960,
       6},
      {"rib between two walls",
       Block(60, 40, 20) - Block(50, 40, 15) + Block(50, 3, 10).At(0, 0, -5),
       {{0, 1.5, -10}, {0, -1.5, -10}, {0, 0, -5}},
       1500,
       6},
      {"rib with fillets round its foot",
       rib,
       {{2, 0, 3},
        {-2, 0, 3},
        {0, 0, 6},
        {0, 10, 3},
        {0, -10, 3},
        {2.3, 0, 0.3},
        {-2.3, 0, 0.3},
        {0, 10.3, 0.3},
        {0, -10.3, 0.3}},
       480 + 48 * (1 - FR_PI / 4) + 4 * (5.0 / 3 - FR_PI / 2),
       10},
      {"groove between two banks", block - Block(10, 40, 5), {{5, 0, -2}, {-5, 0, -2}, {0, 0, -5}}, 2000, 6},
      {"groove round a shaft",
       Cylinder(20, 60) - (Cylinder(30, 5) - Cylinder(16, 5)).At(0, 0, -20),
       {{8, 0, -22}, {9, 0, -20}, {9, 0, -25}},
       180 * FR_PI,
       4},
      {"ring around an island",
       block - (Cylinder(30, 5) - Cylinder(10, 5)),
       {{15, 0, -2}, {10, 0, -5}, {5, 0, -2}, {0, 0, 0}},
       1000 * FR_PI,
       4},
      {"ring around an island in two pieces",
       block - (Cylinder(30, 5) - Cylinder(10, 5)) - Cylinder(6, 5) + Cylinder(6, 5),
       {{15, 0, -2}, {10, 0, -5}, {5, 0, -2}, {4, 0, 0}, {0, 0, 0}},
       1000 * FR_PI,
       4},
      {"blind hole with its point",
       block - Drill(8, 10).Pointed(90),
       {{4, 0, -5}, {2, 0, -12}},
       160 * FR_PI + 64 * FR_PI / 3,
       3},
      {"one hole of two", block - Drill(8, 20).At(10, 0) - Drill(8, 20).At(-10, 0), {{14, 0, -10}}, 320 * FR_PI, 3},
      {"one hole of two that touch",
       InHalves(block - Drill(8, 20).At(4, 0) - Drill(8, 20).At(-4, 0)),
       {{4, 4, -10}, {4, -4, -10}},
       320 * FR_PI,
       4},
      {"two holes",
       block - Drill(8, 20).At(10, 0) - Drill(8, 20).At(-10, 0),
       {{14, 0, -10}, {-14, 0, -10}},
       640 * FR_PI,
       6},
      {"hole over a cross hole",
       block - Drill(8, 10) - Drill(6, 60).Facing(1, 0, 0).At(30, 0, -15),
       {{4, 0, -5}, {0, 0, -10}},
       160 * FR_PI,
       3},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = c.part;
    const std::string before = Snapshot(body);
    MODENT_LIST faces;
    for (const FRPosition& point : c.faces) faces.add(FaceAt(body, point));
    for (const int mode : {0, 1}) {
      MOD_BODY solid = body.create_solid(faces, mode);
      ASSERT_FALSE(solid.isNULL());
      EXPECT_NEAR(OcctVolumeOf(solid), c.volume, 1e-6 * c.volume);
      EXPECT_EQ(solid.num_faces(), c.sides);
      EXPECT_TRUE(IsValid(solid));
      solid.delete_body();
    }
    EXPECT_TRUE(Snapshot(body) == before);
  }
}

// Without its round the mouth is a closed edge that has no vertex.
TEST(CreateSolid, ClosesAnOvalMouthThatWasRounded) {
  const gp_Elips outline(gp_Ax2({0, 0, -10}, {0, 0, 1}), 10, 6);
  const TopoDS_Face oval = BRepBuilderAPI_MakeFace(BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(outline)));
  const Part hollow(BRepPrimAPI_MakePrism(oval, gp_Vec(0, 0, 10)).Shape());
  MOD_BODY body = Fillet(Block(60, 40, 20) - hollow, 1, {{10, 0, 0}});
  MODENT_LIST round, walls;
  round.add(FaceAt(body, {10.3, 0, -0.3}));
  ASSERT_EQ(body.delete_faces_heal(round), 1);
  walls.add(FaceAt(body, {10, 0, -5}));
  walls.add(FaceAt(body, {0, 0, -10}));
  MOD_BODY solid = body.create_solid(walls, 0);
  ASSERT_FALSE(solid.isNULL());
  EXPECT_NEAR(OcctVolumeOf(solid), 600 * FR_PI, 0.01);
  solid.delete_body();
}

TEST(CreateSolid, IsNullForWhatEnclosesNothing) {
  MOD_BODY body = Block(60, 40, 20) - Block(20, 10, 5);
  const std::string before = Snapshot(body);
  MODENT_LIST wall;
  EXPECT_TRUE(body.create_solid(wall, 0).isNULL());
  wall.add(FaceAt(body, {10, 0, -2}));
  EXPECT_TRUE(body.create_solid(wall, 0).isNULL());
  EXPECT_TRUE(MOD_BODY().create_solid(wall, 0).isNULL());
  EXPECT_TRUE(Snapshot(body) == before);
}

TEST(CreateSolid, RefusesEdgesWithoutCurves) {
  const MOD_BODY body = Block(60, 40, 20) - Block(20, 10, 5);
  MODENT_LIST pocket;
  for (const FRPosition& point : {FRPosition(10, 0, -2), FRPosition(-10, 0, -2), FRPosition(0, 5, -2),
                                  FRPosition(0, -5, -2), FRPosition(0, 0, -5)})
    pocket.add(FaceAt(body, point));
  MOD_VERTEX vertex;
  MOD_EDGE piece;
  ASSERT_EQ(MilEulerOperators::CreateVertexSplitEdge(EdgeAt(body, {10, 0, 0}).coedge(), vertex, piece), 1);
  MilSetGeometry::SetVertexGeometry(vertex, {10, 0, 0});
  EXPECT_TRUE(MOD_BODY(body).create_solid(pocket, 0).isNULL());
}

TEST(CreateSolid, IsNoneForAPatchDrawnInAFace) {
  const Part plate = Plate(20) + Block(10, 8, 5);  // which leaves its outline on the top
  for (const auto& up : {FRVector(0, 0, 1), FRVector(1, 2, 3), FRVector(-3, 1, 0.5), FRVector(2, -1, 4)}) {
    MOD_BODY body = plate.Facing(up.x(), up.y(), up.z());
    ASSERT_EQ(body.num_faces(), 7);
    MODENT_LIST patch;
    patch.add(FaceAt(body, {0, 0, 0}));
    EXPECT_TRUE(body.create_solid(patch, 0).isNULL());
  }
}
