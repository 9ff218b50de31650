/*
 * Checks questions asked of whole bodies: whether one is an extrusion and how deep, whether one
 * lies inside another, what part of a sheet falls into a box, and whether faces touch a
 * non-manifold edge. The tests are tables or single calls on small parts whose answers can be
 * worked out by hand from their measurements.
 */
#include <gtest/gtest.h>

#include "tests/topology/parts.h"

namespace {

TEST(Bodies, AreExtrusionsWithTwoCaps) {
  const struct {
    const char* what;
    Part part;
    double depth;  // 0 for no extrusion
  } cases[] = {
      {"box", Block(20, 30, 5), 5},
      {"bar", Cylinder(10, 30), 30},
      {"hole through it", Block(20, 30, 8) - Drill(4, 8), 8},
      {"boss on it", Block(20, 30, 5) + Block(4, 4, 5).At(0, 0, 5), 0},
      {"cone", Cone(5, 10, 5), 0},
  };
  for (const auto& c : cases) {
    FRExtrudeParams params;
    const MOD_BODY body = c.part;
    EXPECT_EQ(FRBodyUtil::IsExtrude(body, params), c.depth > 0) << c.what;
    // For a body that is no extrusion the parameters mean nothing, so they aren't read.
    if (!c.depth) continue;
    EXPECT_NEAR(params.depth, c.depth, 1e-6) << c.what;
    // The direction leads from the start face into the body, against that face's outward normal.
    // Either cap may be the start, so the next check accepts both senses of the z axis.
    EXPECT_EQ(params.direction, -params.start_face.planar_normal()) << c.what;
    EXPECT_TRUE(parallel(params.direction, FRZAxis)) << c.what;
  }
}

TEST(Bodies, LieInOneAnother) {
  const MOD_BODY large = Block(20, 20, 20), same = Block(20, 20, 20), inside = Block(5, 5, 5).At(0, 0, -5),
                 across = Block(5, 5, 5).At(10, 0), apart = Block(5, 5, 5).At(50, 0);
  EXPECT_TRUE(FRBodyUtil::IsBody1ContainedInBody2(inside, large));
  // Equal bodies count as contained, so shared faces don't speak against it.
  EXPECT_TRUE(FRBodyUtil::IsBody1ContainedInBody2(same, large));
  EXPECT_FALSE(FRBodyUtil::IsBody1ContainedInBody2(large, inside));
  EXPECT_FALSE(FRBodyUtil::IsBody1ContainedInBody2(across, large));
  EXPECT_FALSE(FRBodyUtil::IsBody1ContainedInBody2(apart, large));
  // The comparisons must not have cut or split the body that they were given.
  EXPECT_EQ(large.num_faces(), 6);
  // Pocket and boss both hold 20 x 20 x 10 = 4000, so the two bodies have equal volumes and a
  // comparison of sizes couldn't tell them apart.
  const Part block = Plate(20), pocket = Block(20, 20, 10).At(-30, 0), boss = Block(20, 20, 10).At(30, 0, 10);
  EXPECT_FALSE(FRBodyUtil::IsBody1ContainedInBody2(block, block - pocket + boss)) << "it fills the pocket";
}

TEST(Bodies, AreCutToABoxWhenTheyAreSheets) {
  const Part plate = Plate(10), fork = plate - Block(40, 40, 10).At(0, 10);
  // The box covers 80 x 20 = 1600 of the top. Shifted over the border, it covers 90 x 30 = 2700,
  // as the plate ends at x = 50 and y = 30. The gap of the fork takes 40 x 20 out of it and leaves
  // 800.
  const FRBox across({-40, 0, -5}, {40, 20, 5});
  const struct {
    const char* what;
    Part part;
    FRBox box;
    double area;  // 0 for no sheet
  } cases[] = {
      {"plain", plate, across, 1600},
      {"over its border", plate, {{-40, 0, -5}, {90, 90, 5}}, 2700},
      {"over a gap", fork, across, 800},
      {"in the gap", fork, {{-10, 0, -5}, {10, 20, 5}}, 0},
      {"over a hole", plate - Drill(10, 10).At(0, 10), across, 1600 - 25 * M_PI},
      {"in a disc", Cylinder(100, 10), across, 1600},
  };
  for (const auto& c : cases) {
    // The point lies on the top of each part in the table, even of the disc: it is about 49.2 from
    // the axis, and the radius is 50.
    MOD_BODY sheet = FaceAt(c.part, {-45, -20, 0}).make_sheet(), inside;
    EXPECT_EQ(FRSheetUtil::GetBoxSheetIntersection(c.box, sheet, inside), c.area > 0) << c.what;
    double area = 0;
    // With no sheet there is nothing to measure, and the area stays 0, as the table has it.
    if (!inside.isNULL()) inside.get_mass_properties(nullptr, nullptr, &area);
    EXPECT_NEAR(area, c.area, 1e-6) << c.what;
    sheet.delete_body();
    inside.delete_body();
  }
}

TEST(Bodies, ShowNonManifoldEdges) {
  // The blocks share just the vertical edge at x = y = 0, where four faces meet. The face at x = 0
  // borders on it, the one at x = 10 doesn't.
  const MOD_BODY touching = Block(10, 10, 10).At(-5, -5) + Block(10, 10, 10).At(5, 5);
  EXPECT_TRUE(FRNonManifoldUtil::IsNonManifoldEntityPresent(FacesAt(touching, {{0, 5, -5}})));
  EXPECT_FALSE(FRNonManifoldUtil::IsNonManifoldEntityPresent(FacesAt(touching, {{10, 5, -5}})));
  EXPECT_TRUE(FRRegion(FacesAt(touching, {{0, 5, -5}})).IsNonManifold());
}

}  // namespace
