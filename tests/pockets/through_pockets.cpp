#include <gtest/gtest.h>

#include "pockets/recognizers/through_recognizer.h"
#include "tests/pockets/found_pockets.h"

namespace {

using ThroughPockets = FoundPockets<McPocketThroughRecognizer>;

Part Window(double dx = 30, double dy = 20) {
  return Fillet(Block(dx, dy, 20), 4,
                {{dx / 2, dy / 2, -10}, {dx / 2, -dy / 2, -10}, {-dx / 2, dy / 2, -10}, {-dx / 2, -dy / 2, -10}});
}

}  // namespace

TEST(ThroughPockets, HaveWallsExitsAndAnAxis) {
  const Part square = Plate(20) - Block(30, 20, 20);
  const struct {
    const char* what;
    Part part;
    int pockets, walls;
  } cases[] = {
      {"window", square, 1, 4},
      {"rounded corners", Plate(20) - Window(), 1, 8},
      {"chamfered mouth", Chamfer(square, 1, {{15, 0, 0}, {-15, 0, 0}, {0, 10, 0}, {0, -10, 0}}), 1, 4},
      {"rounded mouth", Fillet(square, 1, {{15, 0, 0}, {-15, 0, 0}, {0, 10, 0}, {0, -10, 0}}), 1, 4},
      {"two windows", Plate(20) - Window().At(-25, 0) - Window().At(25, 0), 2, 8},
      {"bore", Plate(20) - Drill(12, 20), 0, 0},
      {"blind pocket", Plate(20) - Block(30, 20, 10), 0, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const ThroughPockets found(c.part);
    ASSERT_EQ(found.features.Count(), c.pockets);
    for (const FRMcPocketFeature* pocket : found.features) {
      EXPECT_EQ(pocket->GetType(), FRMcFeatureType::Through);
      EXPECT_EQ(pocket->GetCreatedShellFaces().Count(), c.walls);
      EXPECT_EQ(pocket->GetShellEdges().Count(), c.walls);
      EXPECT_EQ(pocket->GetSharedEndFaces1()[0], FaceAt(found.body, {45, 25, 0}));
      EXPECT_EQ(pocket->GetSharedEndFaces2()[0], FaceAt(found.body, {45, 25, -20}));
      EXPECT_EQ(AxisOf(*pocket), FRZAxis);
      EXPECT_NEAR(BottomOf(*pocket).z(), 0, FR_RESABS);
    }
  }
}
