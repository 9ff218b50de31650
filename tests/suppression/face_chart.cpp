/*
 * Measures chords and angles on a cylinder's wall and expects those of the flat, unrolled wall, at
 * several places round the turn.
 */
#include "suppression/smart/face_chart.h"

#include <gtest/gtest.h>

#include <cmath>

#include "tests/solids.h"

// A curved wall is charted as if it were unrolled, wherever its parameters start.
TEST(FaceChart, UnrollsAWall) {
  const double r = 50;
  const MOD_BODY shaft = Cylinder(2 * r, 40);
  const MOD_FACE wall = FaceAt(shaft, {r, 0, -20});
  const FaceChart chart(wall);
  const auto at = [&](double angle, double z) { return FRPosition(r * std::cos(angle), r * std::sin(angle), z); };
  for (const double middle : {0.0, 1.0, FR_PI / 2, FR_PI, 4.0}) {
    // An angle of 0.2 at radius 50 gives 10 along the arc, where the straight chord would be
    // 9.983. Rising by 10 as well makes 45 degrees.
    const FRVector round = chart.Chord(at(middle - 0.1, -20), at(middle + 0.1, -20));
    const FRVector rising = chart.Chord(at(middle - 0.1, -20), at(middle + 0.1, -20 + 0.2 * r));
    EXPECT_NEAR(round.len(), 0.2 * r, 1e-6) << middle;
    EXPECT_NEAR(chart.SignedAngle(round, rising), FR_PI / 4, 1e-6) << middle;
    EXPECT_GT(chart.Turn(round, rising), 0) << "up is on the left, seen from outside";
  }
}
