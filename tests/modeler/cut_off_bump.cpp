#include <gtest/gtest.h>

#include "tests/modeler/shape_checks.h"
#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

TEST(CutOffBump, EndsAtWhatTheBumpStandsOn) {
  const Part arm = Block(40, 10, 4).At(20, 0), counterbore = Drill(10, 5).At(0, 0, 8) + Drill(4, 18).At(0, 0, 8);
  const Part wall = Chamfer(Block(60, 20, 30), 5, {{0, 10, -30}});
  const Part ring = Cylinder(20, 8).At(0, 0, 8) - Drill(10, 8).At(0, 0, 8);
  const Part arch = Fillet(Block(16, 6, 28).At(0, 0, 28), 6, {{8, 0, 28}, {-8, 0, 28}});
  const Part ear = Fillet(Plate(10) + arch, 2, {{8, 0, 0}, {-8, 0, 0}});
  const Part rod = Block(40, 4, 4).At(20, 0), eye = Cylinder(12, 5).At(0, 0, 1), fin = Block(20, 2, 6).At(10, 0, 6),
             post = Cylinder(10, 9).At(0, 0, 9);
  const struct {
    const char* what;
    Part part, left;
    std::vector<FRPosition> faces;
  } cases[] = {
      {"eye of a rod, which ends where it was", rod + eye, rod - eye, {{-6, 0, -2}, {0, 0, 1}}},
      {"post with a fin, which ends there", Plate(10) + fin + post, Plate(10) + (fin - post), {{-5, 0, 3}, {0, 0, 9}}},
      {"post flush with the end of its arm",
       arm + Cylinder(10, 10).At(0, 0, 6) - Drill(4, 10).At(0, 0, 6),
       arm + Cylinder(10, 4) - Drill(4, 4),
       {{-5, 0, 0}, {4, 0, 6}}},
      {"block with a counterbore",
       Plate(10) + Block(20, 20, 8).At(0, 0, 8) - counterbore,
       Plate(10) - counterbore,
       {{9, 0, 8}, {10, 0, 4}, {-10, 0, 4}, {0, 10, 4}, {0, -10, 4}}},
      {"block into which a void reaches from below",
       Plate(10) + Block(10, 10, 8).At(0, 0, 8) - Block(4, 4, 10).At(0, 0, 5),
       Plate(10) - Block(4, 4, 5),
       {{5, 0, 4}, {-5, 0, 4}, {0, 5, 4}, {0, -5, 4}, {0, 0, 8}}},
      {"lug on a wall and the bevel below",
       wall + Cylinder(12, 26).At(0, 10, -2),
       wall,
       {{0, 16, -10}, {0, 14, -2}, {0, 14, -28}}},
      {"half of a ring that slits part, without its own slits",
       Plate(10) + ring - Block(30, 4, 8).At(0, 0, 8),
       Plate(10) + ring - Block(30, 12, 8).At(0, 4, 8),
       {{0, 10, 4}, {0, 5, 4}, {0, 8, 8}}},
      {"ear with a pin hole, without its flat sides and rounded feet",
       ear - Drill(6, 60).Facing(0, 1, 0).At(0, 30, 20),
       Plate(10),
       {{0, 0, 28}, {6.2, 0, 26.2}, {-6.2, 0, 26.2}, {8, 0, 16}, {-8, 0, 16}}},
      {"lug with a bolt hole that reaches into the wall, and its seat for a nut",
       wall + Cylinder(20, 10).At(0, 12, -10) - Drill(6, 10).At(0, 12, -10) - Block(9, 9, 4).At(0, 12, -10),
       wall,
       {{0, 22, -15}, {9.9, 11, -15}}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = c.part, left = c.left;
    EXPECT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, c.faces)), 1);
    EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf(left), 1e-6 * OcctVolumeOf(left));
    EXPECT_TRUE(IsValid(body));
  }
}

TEST(CutOffBump, LaysNoHoleOpen) {
  const Part wall = Block(60, 20, 30), lug = Cylinder(12, 6).At(0, 10), below = Block(20, 20, 24).At(0, 10, -6);
  MOD_BODY body = wall + lug + below - Drill(4, 30).At(0, 10);
  const std::string before = Snapshot(body);
  EXPECT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, {{0, 16, -3}})), 0);
  EXPECT_TRUE(Snapshot(body) == before);
}

/// Its bevelled edges would run on until they meet.
TEST(CutOffBump, LeavesNoRidgeOfItsBevels) {
  MOD_BODY body = Block(40, 6, 16).At(20, 0) + Chamfer(Cylinder(10, 16), 1);
  const std::string before = Snapshot(body);
  EXPECT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, {{-5, 0, -8}})), 0);
  EXPECT_TRUE(Snapshot(body) == before);
}
