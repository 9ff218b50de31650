/*
 * Deletes named faces first on their own, which has to be refused, and then with the default
 * controls, which take along what can't stay. Both calls work on one body, so the refusal has to
 * leave it fit for the second.
 */
#include <gtest/gtest.h>

#include "tests/suppression/removal.h"

// Who points at a feature doesn't name all that goes with it.

TEST(RemoveFeature, WithWhatCantStayWithoutIt) {
  const Part plate = Plate(10), pocket = plate - Block(30, 20, 6), bored = Plate(20) - Drill(4, 30);
  // This slot runs through the 20 thick plate from z = -12 to -8, across the bore.
  const Part trap = Block(8, 60, 4).At(0, 0, -8);
  // The floor is picked near its corner, since the island stands on its middle.
  const std::vector<FRPosition> walls = {{15, 0, -3}, {-15, 0, -3}, {0, 10, -3}, {0, -10, -3}, {14, 9, -6}};
  const struct {
    const char* what;
    Part with, without;
    std::vector<FRPosition> named;
  } cases[] = {
      {"fillets round the mouth", Fillet(pocket, 1, {{15, 0, 0}, {-15, 0, 0}, {0, 10, 0}, {0, -10, 0}}), plate, walls},
      {"island", pocket + Block(8, 6, 6), plate, walls},
      {"ledges in which a bore opens",
       bored - trap - Block(8, 4, 1).At(0, 0, -7),
       bored,
       {{4, 20, -10}, {-4, 20, -10}, {0, 20, -8}, {0, -20, -8}, {0, 20, -12}}},
  };
  for (const auto& c : cases) {
    MOD_BODY body = c.with, solid;
    const double before = VolumeOf(body);
    FRVolumeFeature feature(FacesAt(body, c.named), {}, FRVolumeType::neither);
    EXPECT_FALSE(FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls::Alone())) << c.what;
    ASSERT_TRUE(FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls(), &solid)) << c.what;
    EXPECT_NEAR(VolumeOf(body), VolumeOf(c.without), 1e-4) << c.what;
    EXPECT_EQ(body.num_faces(), c.without.Body().num_faces()) << c.what;
    ASSERT_FALSE(solid.isNULL()) << c.what;
    // The solid is what the body gains: for the island, 30 x 20 x 6 - 8 x 6 x 6 = 3312.
    EXPECT_NEAR(VolumeOf(solid), VolumeOf(body) - before, 1e-4) << c.what;
    solid.delete_body();
  }
}
