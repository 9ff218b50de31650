#include <gtest/gtest.h>

#include <algorithm>

#include "tests/solids.h"

/// The bevels of a corner that runs inwards wait for each other, and so do those of a boss for none of the plate's.
TEST(Healing, TakesAllBevelsOffAPart) {
  const Part plate = Block(40, 30, 10);
  const struct {
    const char* what;
    Part sharp;
  } cases[] = {
      {"a plate with a boss", plate + Block(10, 10, 5).At(-5, 0, 5)},
      {"a plate with a notch and a recess", plate - Block(15, 10, 10).At(-7.5, -10) - Block(20, 10, 5).At(-5, 5)},
  };
  for (const auto& c : cases) {
    const MOD_BODY sharp = c.sharp;
    MOD_BODY body = Chamfer(c.sharp, 1);
    MODENT_LIST sides, faces, bevels;
    sharp.all_faces(sides);
    body.all_faces(faces);
    for (const MOD_FACE face : faces)
      if (std::none_of(sides.begin(), sides.end(), [&](const MOD_FACE& side) { return face.geometry_is_same2(side); }))
        bevels.add(face);
    EXPECT_EQ(body.delete_faces_heal(bevels), 1) << c.what;
    EXPECT_EQ(body.num_faces(), sharp.num_faces()) << c.what;
    EXPECT_NEAR(VolumeOf(body), VolumeOf(sharp), 1e-6) << c.what;
  }
}
