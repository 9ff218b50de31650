#include <gtest/gtest.h>

#include "tests/modeler/shape_checks.h"
#include "tests/solids.h"

// The bevels along the sides turn with the round in the inner corner, and come to a mitre without it.
TEST(EdgeBlends, GoWithTheRoundThatTheyFollow) {
  const Part angle = Block(30, 20, 20) - Block(25, 20, 15).At(5, 0);
  const FRPosition corner(-7.5, 0, -15), round(-6.33, 0, -13.83);
  const FRPosition rims[] = {{-7.5, -10, -5}, {5, -10, -15}, {-7.5, 10, -5}, {5, 10, -15}};
  const Part beveled = Chamfer(Fillet(angle, 4, {corner}), 1, {rims[1], rims[3]});
  MOD_BODY body = beveled;
  ASSERT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, {round})), 1);
  const Part sharp = Chamfer(angle, 1, {rims[0], rims[1], rims[2], rims[3]});
  EXPECT_EQ(body.num_faces(), sharp.Body().num_faces());
  EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf(sharp.Shape()), 1e-4);
  EXPECT_TRUE(IsValid(body));
}
