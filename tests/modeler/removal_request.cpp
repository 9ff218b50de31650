#include "modeler/healing/requests/removal_request.h"

#include <gtest/gtest.h>

#include "tests/solids.h"

namespace {

MODENT_LIST WallAt(const MOD_BODY& body, double x) {
  MODENT_LIST wall;
  wall.add(FaceAt(body, {x + 2, 0, -5}));
  return wall;
}

bool WasRefused(const MOD_BODY& body, double x, unsigned way = 0) {
  return RemovalRequest(body, WallAt(body, x), way).WasRefused();
}

}  // namespace

// A refusal holds as long as nothing changes that could have been its reason.
TEST(RemovalRequest, IsKnownAgainInTheSameSurroundings) {
  MOD_BODY body = Block(80, 20, 10) - Drill(4, 10) - Drill(4, 10).At(4.5, 0) - Drill(4, 10).At(30, 0);
  RemovalRequest(body, WallAt(body, 0), 0).NoteRefusal();
  EXPECT_TRUE(WasRefused(body, 0));
  EXPECT_FALSE(WasRefused(body, 30)) << "another hole";
  EXPECT_FALSE(WasRefused(body, 0, 1)) << "another way";
  MOD_BODY copy = body.copy();
  EXPECT_TRUE(WasRefused(copy, 0)) << "a copy";
  copy.delete_body();

  ASSERT_TRUE(body.delete_faces_heal(WallAt(body, 30)));
  EXPECT_TRUE(WasRefused(body, 0)) << "a change far off";
  MilRollback undo;
  undo.SetMark(body);
  ASSERT_TRUE(body.delete_faces_heal(WallAt(body, 4.5)));
  EXPECT_FALSE(WasRefused(body, 0)) << "a change next to it";
  undo.Rollback(body);
  EXPECT_TRUE(WasRefused(body, 0)) << "that was taken back";
}
