/*
 * Names the faces of a boss or rib as a person would, lets FRFindBlockFaces turn them into the
 * faces to delete, and deletes those to see that the plain part comes back. A hollow has to yield
 * none.
 */
#include <gtest/gtest.h>

#include "fr/suppression.h"
#include "tests/suppression/removal.h"

// Each block is told by the faces that a person would name. They aren't the ones that have to be deleted.
TEST(BlockFaces, TellsWhatHasToGo) {
  // The hole reaches from z = 10 to -20, through boss and base. The bevel at its mouth isn't named
  // but has to go too, which makes 3. The rib is flush with the base's side at y = 20, so only 4
  // of its 5 named faces go.
  const Part base = Block(60, 40, 20), hole = Drill(8, 30).At(0, 0, 10);
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> block;
    Part without;
    int count;
  } cases[] = {
      {"boss with a bevelled hole through it",
       Chamfer(base + Cylinder(20, 10).At(0, 0, 10) - hole, 1, {{0, 4, 10}}),
       {{10, 0, 5}, {7, 0, 10}},
       base - hole,
       3},
      {"rib in the middle of a side of the part",
       WithWholeFaces(base + Block(30, 4, 10).At(0, 18, 10)),
       {{0, 16, 5}, {0, 20, 5}, {0, 18, 10}, {15, 18, 5}, {-15, 18, 5}},
       base,
       4},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    const double before = VolumeOf(body);
    AFREntList<FRFACE> faces;
    EXPECT_EQ(FRFindBlockFaces(body, FacesAt(body, c.block), faces), 1);
    EXPECT_EQ(faces.Count(), c.count);
    EXPECT_EQ(VolumeOf(body), before);
    FRVolumeFeature feature(faces, {}, FRVolumeType::protrusion);
    EXPECT_EQ(FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls()), 1);
    EXPECT_NEAR(VolumeOf(body), VolumeOf(c.without), 1e-3);
  }
}

TEST(BlockFaces, LeavesHollowsAlone) {
  const MOD_BODY body = Block(60, 40, 20) - Block(20, 10, 5);
  // The list starts with a face in it, so the count of 0 below shows that a refusal empties it.
  AFREntList<FRFACE> faces = FacesAt(body, {{0, 0, 0}});
  EXPECT_EQ(
      FRFindBlockFaces(body, FacesAt(body, {{10, 0, -2}, {-10, 0, -2}, {0, 5, -2}, {0, -5, -2}, {0, 0, -5}}), faces),
      0);
  EXPECT_EQ(faces.Count(), 0);
}
