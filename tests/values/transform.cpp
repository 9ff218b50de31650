/*
 * Checks that transforms apply in the order written, with the point on the left, and that
 * rotations, translations and inverses agree.
 */
#include <gtest/gtest.h>

#include "fr/values.h"

TEST(Transforms, ApplyFromLeftToRight) {
  const FRPosition onAxis(3, -1, 2), p(5, 4, 3);
  const FRVector axis(1, 2, -2);
  const FRTransf there = GetTranslateTransf(FRPosition() - onAxis);
  // Moves the axis to the origin, turns about it and moves back, which must equal the direct
  // rotation about onAxis.
  const FRTransf composed = there * GetRotateTransf(0.7, axis) * there.inverse();
  const FRTransf direct = GetRotateTransf(0.7, onAxis, axis);
  EXPECT_EQ(p * composed, p * direct);
  EXPECT_EQ(p * direct * direct.inverse(), p);
  EXPECT_EQ(onAxis * direct, onAxis);
  // Evaluated from left to right: the cross product first, then its dot product with the axis.
  EXPECT_GT((p - onAxis) * (p * direct - onAxis) % axis, 0) << "right-hand rule";

  EXPECT_EQ(FRPosition(1, 0, 0) * GetRotateTransf(FR_PI_by_2, FRZAxis), FRPosition(0, 1, 0));
  EXPECT_EQ(FRVector(1, 0, 0) * GetTranslateTransf({5, 5, 5}), FRVector(1, 0, 0)) << "directions do not move";
  EXPECT_EQ(p * GetRotateTransf(1, FRNullVector), p);
}
