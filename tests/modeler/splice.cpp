#include "modeler/booleans/splice.h"

#include <gtest/gtest.h>

#include "tests/solids.h"

TEST(Splice, TakesOnlySolidsThatFit) {
  const Part pocket = Plate(10) - Block(20, 20, 5), boss = Plate(10) + Block(20, 20, 5).At(0, 0, 5);
  const struct {
    const char* what;
    Part part, solid;
    bool added;
    Fit fit;
    int faces;
  } cases[] = {
      {"fills the pocket", pocket, Block(20, 20, 5), true, Fit::exact, 6},
      {"fills its lower half", pocket, Block(20, 20, 2).At(0, 0, -3), true, Fit::exact, 11},
      {"stands on the floor", pocket, Block(10, 10, 5), true, Fit::exact, 16},
      {"goes through the floor", pocket, Block(20, 20, 7), true, Fit::unknown, 11},
      {"is wider than the pocket", pocket, Block(30, 20, 5), true, Fit::overlaps, 11},
      {"is pierced by a post", pocket + Block(4, 4, 15).At(0, 0, 10), Block(20, 20, 5), true, Fit::overlaps, 16},
      {"lies in the material", pocket, Block(5, 5, 2).At(30, 0, -2), true, Fit::unknown, 11},
      {"leaves a void", pocket, Block(5, 5, 2).At(30, 0, -2), false, Fit::exact, 17},
      {"is in the pocket", pocket, Block(5, 5, 2).At(0, 0, -2), false, Fit::unknown, 11},
      {"ends at a side from within", pocket, Block(5, 5, 2).At(30, 0), true, Fit::overlaps, 11},
      {"takes off the boss", boss, Block(20, 20, 5).At(0, 0, 5), false, Fit::exact, 6},
      {"is all that the part was cut from", pocket, Plate(10), false, Fit::unknown, 11},
      {"is higher than the boss", boss, Block(20, 20, 9).At(0, 0, 9), false, Fit::unknown, 11},
  };
  for (const auto& c : cases) {
    MOD_BODY body = c.part;
    const MOD_BODY solid = c.solid;
    const double change = c.fit != Fit::exact ? 0 : c.added ? VolumeOf(solid) : -VolumeOf(solid);
    const double wanted = VolumeOf(body) + change;
    MODENT_LIST touched;
    EXPECT_EQ(SpliceIfFits(body, solid, c.added, touched), c.fit) << c.what;
    EXPECT_NEAR(VolumeOf(body), wanted, 1e-6) << c.what;
    EXPECT_EQ(body.num_faces(), c.faces) << c.what;
    EXPECT_EQ(solid.is_live(), c.fit != Fit::exact) << c.what;
    EXPECT_LE(touched.num_ents() > 0, c.fit == Fit::exact) << c.what;
  }
}
