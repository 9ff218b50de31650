/*
 * Checks how boxes combine, compare, hold points, grow and extend along a direction. The first
 * test runs a table of pairs through the operators, taking union and intersection in both orders
 * since these must not depend on it. A default box is the empty one, and the tests keep it apart
 * from boxes that are merely flat.
 */
#include <gtest/gtest.h>

#include "fr/values.h"

namespace {
FRBox Box(double x0, double x1, double height = 1) {
  return {{x0, 0, 0}, {x1, 1, height}};
}
}  // namespace

TEST(Boxes, CombineAndCompare) {
  const FRBox empty, unit = Box(0, 1), all = Box(0, 3);
  const struct {
    const char* what;
    FRBox a, b, both, common;
    int meet, aHoldsB, bHoldsA;
  } cases[] = {
      {"nested", all, Box(1, 2), all, Box(1, 2), 1, 1, 0},
      {"overlapping", Box(0, 2), Box(1, 3), all, Box(1, 2), 1, 0, 0},
      {"touching", Box(0, 1), Box(1, 3), all, Box(1, 1), 1, 0, 0},
      {"touching but for rounding", Box(0, 1), Box(1 + FR_RESABS / 2, 3), all, Box(1, 1), 1, 0, 0},
      {"apart", Box(0, 1), Box(2, 3), all, empty, 0, 0, 0},
      {"equal", unit, unit, unit, unit, 1, 1, 1},
      {"flat on top", unit, {{0, 0, 1}, {1, 1, 1}}, unit, {{0, 0, 1}, {1, 1, 1}}, 1, 1, 0},
      {"empty", unit, empty, unit, empty, 0, 0, 0},
      {"both empty", empty, empty, empty, empty, 0, 0, 0},
  };
  for (const auto& c : cases) {
    EXPECT_TRUE((c.a | c.b) == c.both && (c.b | c.a) == c.both) << c.what;
    EXPECT_TRUE((c.a & c.b) == c.common && (c.b & c.a) == c.common) << c.what;
    EXPECT_EQ(c.a && c.b, c.meet) << c.what;
    EXPECT_EQ(c.a >> c.b, c.aHoldsB) << c.what;
    EXPECT_EQ(c.b >> c.a, c.bHoldsA) << c.what;
  }
  EXPECT_FALSE(empty == FRBox(FRPosition(), FRPosition())) << "a point is not nothing";
}

TEST(Boxes, HoldPointsOnTheirSides) {
  const FRBox flat({0, 0, 5}, {2, 1, 5});
  // The box has no thickness at z = 5, so a point half a tolerance above it is still held, while
  // one 0.1 above is not.
  EXPECT_TRUE(flat >> FRPosition(2, 1, 5 + FR_RESABS / 2));
  EXPECT_FALSE(flat >> FRPosition(1, 0.5, 5.1));
  EXPECT_FALSE(FRBox() >> FRPosition());
}

TEST(Boxes, GrowInPlace) {
  EXPECT_TRUE(Box(0, 1).expand(1) == FRBox({-1, -1, -1}, {2, 2, 2}));
  EXPECT_TRUE(Box(0, 1).offset_along_x(1) == Box(-1, 2));
  EXPECT_TRUE(FRBox().expand(1).is_empty());
  // Shrinking by 1 would put the low corner at 1 and the high one at 0, which must give an empty
  // box.
  EXPECT_TRUE(Box(0, 1).expand(-1).is_empty());
}

TEST(Boxes, ExtentsAlongDirections) {
  const FRBox box({1, 2, 3}, {4, 6, 8});
  const FRUnitVector slanted(1, -1, 0);
  const FRInterval extent = box % slanted;
  // Over the corners x - y runs from 1 - 6 = -5 to 4 - 2 = 2; the root of 2 comes from normalising
  // the direction.
  EXPECT_NEAR(extent.low(), -5 / std::sqrt(2.), 1e-12);
  EXPECT_NEAR(extent.high(), 2 / std::sqrt(2.), 1e-12);
  EXPECT_EQ(GetFarthestPointOnBoxAlongDirection(box, {1, -1, 1}), FRPosition(4, 2, 8));
  EXPECT_TRUE(GetProjectedBox(box, {0, 0, 0}, FRZAxis) == FRBox({1, 2, 0}, {4, 6, 0}));
}
