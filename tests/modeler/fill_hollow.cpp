#include <gtest/gtest.h>

#include "tests/modeler/shape_checks.h"
#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

// Recognisers ask the first way, which has to refuse: they would take such faces for features anywhere.
TEST(FillHollow, EndsWhatRunsInAtTheFormerWall) {
  const Part block = Block(60, 40, 20), channel = Block(40, 16, 8).At(20, 0);
  const struct {
    const char* what;
    Part hollow, other;
    std::vector<FRPosition> faces;
    int left;
  } cases[] = {
      {"pocket with a channel",
       Block(16, 16, 12),
       channel,
       {{-8, 0, -4}, {0, 0, -12}, {0, -8, -11}, {0, 8, -11}, {8, 0, -11}},
       10},
      {"rounded pocket with a channel",
       Fillet(Block(16, 16, 12), 3, {{8, 8, -6}, {-8, 8, -6}, {8, -8, -6}, {-8, -8, -6}}),
       Block(40, 10, 8).At(20, 0),
       {{-8, 0, -4},
        {0, 0, -12},
        {0, -8, -11},
        {0, 8, -11},
        {8, 0, -11},
        {7, 7, -11},
        {-7, 7, -11},
        {7, -7, -11},
        {-7, -7, -11}},
       10},
      {"bore touched by the walls of a channel", Drill(16, 20), channel, {{-8, 0, -4}}, 10},
      {"bore in halves, between a slit and a keyway",
       Drill(12, 20),
       Block(40, 2, 20).At(20, 0) + Block(4, 4, 20).At(-6, 0),
       {{0, 6, -10}, {0, -6, -10}},
       14},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = block - c.hollow - c.other;
    const MODENT_LIST faces = PickedFaces(body, c.faces);
    EXPECT_EQ(body.delete_faces_heal(faces), 0);
    EXPECT_EQ(body.delete_faces_heal_loop_independent(faces), 1);
    EXPECT_EQ(body.num_faces(), c.left);
    EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf((block - (c.other - c.hollow)).Body()), 1e-6 * OcctVolumeOf(body));
    EXPECT_TRUE(IsValid(body));
  }
}

TEST(FillHollow, LeavesNoWallOverASlitBesideAPad) {
  const Part block = Block(60, 40, 20), pad = Block(10, 19, 4).At(25, 10.5, 4);
  MOD_BODY body = block - Block(30, 2, 20).At(15, 0) + pad;
  ASSERT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, {{0, 0, -10}, {15, 1, -10}, {15, -1, -10}})), 1);
  EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf((block + pad).Body()), 1e-6 * OcctVolumeOf(body));
  EXPECT_TRUE(IsValid(body));
}

TEST(FillHollow, TakesWhatStandsInATrayAlongAndLetsBoresRunOn) {
  const Part block = Block(60, 40, 20), bores = Drill(6, 20).At(-20, 10) + Drill(4, 20).At(20, 10);
  const Part tray = block - Block(52, 32, 16) + Block(4, 32, 6).At(5, 0, -10) + Block(10, 10, 8).At(21, 11, -8);
  const struct {
    const char* what;
    Part part, without;
  } cases[] = {
      {"rib, and a post in a corner with a bore", tray - bores, block - bores},
      {"notch in a wall", tray - Block(4, 6, 8).At(-28, 0), block - Block(4, 6, 8).At(-28, 0)},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = c.part;
    const MODENT_LIST faces = PickedFaces(
        body,
        {{-26, -10, -15}, {26, 0, -15}, {-15, 16, -15}, {-15, -16, -15}, {15, -16, -15}, {-10, 0, -16}, {15, 0, -16}});
    EXPECT_EQ(body.delete_faces_heal_loop_independent(faces), 1);
    EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf(c.without.Body()), 1e-6 * OcctVolumeOf(body));
    EXPECT_TRUE(IsValid(body));
  }
}

TEST(FillHollow, RefusesWhatIsNoWholeHollowOrCantBeCutSafely) {
  const Part block = Block(60, 40, 20);
  const Part nose = Chamfer(Block(4, 8, 6), 2, {{-2, 4, -3}, {-2, -4, -3}});
  const Part fins = Block(20, 40, 20).At(0, 0, 20) - Block(99, 99, 9).Facing(-1, 0, -0.1).At(10, 0) -
                    Block(99, 99, 9).Facing(1, 0, -0.1).At(-10, 0);
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> faces;
  } cases[] = {
      {"wall of a pocket", block - Block(20, 10, 5), {{10, 0, -2}}},
      {"floor of a hole", block - Drill(8, 10), {{0, 0, -10}}},
      {"side of a block", block, {{0, 20, -10}}},
      {"pocket and two walls of the hole in its floor",
       block - Block(30, 20, 5) - Block(16, 8, 20),
       {{15, 0, -1}, {-15, 0, -1}, {0, 10, -1}, {0, -10, -1}, {0, 9, -5}, {0, 4, -10}, {0, -4, -10}}},
      {"side of a boss", block + Block(20, 10, 5).At(0, 0, 5), {{10, 0, 2}}},
      {"floor of a step and the tips of two bevelled noses on its wall",
       block + Block(10, 40, 6).At(25, 0, 6) + nose.At(18, 12, 6) + nose.At(18, -12, 6),
       {{0, 0, 0}, {16, 12, 3}, {16, -12, 3}}},
      {"slot with the tips of the fins beside it, of which the outer sides meet far above",
       block + fins - Block(8, 40, 20).At(0, 0, 20),
       {{4, 0, 10}, {-4, 0, 10}, {0, 0, 0}, {6, 0, 20}, {-6, 0, 20}}},
      {"pit with one side of the slot that it crosses, whose undercut would be filled all along",
       Block(100, 60, 60) - Block(100, 7, 17) - Block(100, 14, 17).At(0, 0, -17) - Block(8, 14, 50),
       {{0, 0, -50}, {4, 0, -42}, {-4, 0, -42}, {4, 5, -8}, {4, -5, -8}, {-4, 5, -8}, {-4, -5, -8}, {0, 7, -25}}},
      {"outside of a pipe between two plates",
       block + Cylinder(20, 15).At(0, 0, 15) + block.At(0, 0, 35) - Drill(10, 55).At(0, 0, 35),
       {{10, 0, 7}}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = c.part;
    const std::string before = Snapshot(body);
    EXPECT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, c.faces)), 0);
    EXPECT_TRUE(Snapshot(body) == before);
  }
}

TEST(FillHollow, LeavesOfASharedWallWhatTheOtherHollowNeeds) {
  const Part block = Block(60, 40, 20);
  const struct {
    const char* what;
    Part hollow, other;
    std::vector<FRPosition> faces;
  } cases[] = {
      {"pocket above a longer one between the same sides",
       Block(20, 10, 6),
       Block(30, 10, 14).At(0, 0, -6),
       {{10, 0, -3}, {-10, 0, -3}, {0, 5, -3}, {0, -5, -3}}},
      {"nut trap that is flush with the side of a recess",
       Block(6, 10, 8).At(-13, 0, -4),
       Block(20, 20, 20).At(0, 5),
       {{-16, 0, -8}, {-13, 5, -8}, {-13, 0, -4}, {-13, 0, -12}, {-8, -5, -8}}},
      {"slot beside a rib",
       Block(60, 6, 8).At(0, 0, -5),
       Block(60, 30, 5).At(0, -12) + Block(60, 13, 5).At(0, 13.5),
       {{0, -3, -7}, {0, 0, -13}, {0, 3, -3}}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = block - c.hollow - c.other;
    ASSERT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, c.faces)), 1);
    EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf((block - c.other).Body()), 1e-6 * OcctVolumeOf(body));
    EXPECT_TRUE(IsValid(body));
  }
}

TEST(FillHollow, EndsFlatBetweenRoundTipsOfFins) {
  MOD_BODY body = Fillet(Block(26, 40, 30) - Block(14, 40, 20), 2.9, {{7, 0, 0}, {13, 0, 0}, {-7, 0, 0}, {-13, 0, 0}});
  const double before = OcctVolumeOf(body);
  ASSERT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, {{7, 0, -10}, {-7, 0, -10}, {0, 0, -20}})), 1);
  EXPECT_NEAR(OcctVolumeOf(body) - before, 14 * 40 * 17.1, 1e-3);
  EXPECT_TRUE(IsValid(body));
}

TEST(FillHollow, EndsWhereTheSidesDoBetweenArmsWithEyes) {
  MOD_BODY body = Block(30, 10, 5).At(0, -5) + Block(6, 20, 5).At(-12, 10) + Block(6, 20, 5).At(12, 10) +
                  Drill(10, 5).At(-12, 20) + Drill(10, 5).At(12, 20);
  const double before = OcctVolumeOf(body);
  ASSERT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, {{-9, 5, -2}, {9, 5, -2}, {0, 0, -2}})), 1);
  EXPECT_NEAR(OcctVolumeOf(body) - before, 18 * 16 * 5, 1e-3);
  EXPECT_TRUE(IsValid(body));
}
