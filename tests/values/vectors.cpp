/*
 * Checks directions, angles and projections, mostly at the limits of the tolerances. One table
 * drives both parallel and the equality of unit vectors, so that the two cannot drift apart. Null
 * vectors run through the tests, as they have no direction and each function needs a defined
 * answer for them.
 */
#include <gtest/gtest.h>

#include "fr/values.h"

TEST(Vectors, ParallelAndEqualityAgree) {
  const double tiny = FR_RESABS / 2, lean = FR_RESANG / 2;
  const struct {
    const char* what;
    FRVector a, b;
    int sense;
  } cases[] = {
      {"same", {0, 0, 3}, {0, 0, 1}, 1},
      {"opposite", {0, 0, 3}, {0, 0, -1}, -1},
      {"leaning less than the tolerance", {0, 0, 1}, {lean, 0, 1}, 1},
      {"opposite, leaning", {0, 0, 1}, {lean, 0, -1}, -1},
      {"a small draft", {0, 0, 1}, {3 * FR_RESANG, 0, 1}, 0},
      {"null", {0, 0, 1}, {0, 0, 0}, 0},
      {"too short to point anywhere", {0, 0, 1}, {0, 0, tiny}, 0},
      {"both null", {0, 0, 0}, {0, 0, 0}, 0},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(parallel(c.a, c.b), c.sense) << c.what;
    const FRUnitVector u(c.a), v(c.b);
    const bool bothNull = u.len() + v.len() == 0;
    // Two null directions are equal although parallel gives 0 for them; in the other rows equality
    // must go with a sense of 1.
    EXPECT_EQ(u == v, c.sense == 1 || bothNull) << c.what;
  }
}

TEST(Vectors, DirectionsWithoutLengthAreNull) {
  const double inf = std::numeric_limits<double>::infinity(), nan = std::nan("");
  for (const FRVector& v : {FRVector(), FRVector(FR_RESABS / 2, 0, 0), FRVector(inf, 0, 0), FRVector(0, nan, 1)}) {
    EXPECT_EQ(normalise(v).len(), 0);
  }
  double angle = 7;
  EXPECT_EQ(FRXAxis.angle(FRNullVector, angle), 0);
  // A null vector has no angle, so the call returns 0 and leaves the earlier value alone.
  EXPECT_EQ(angle, 7);
  EXPECT_EQ(FRXAxis.angle(FRVector(-1, 1e-9, 0), angle), 1);
  // The cosine here is about -1 + 5e-19, which a double rounds to -1. The tilt of 1e-9 would be
  // lost if the angle came from the cosine alone.
  EXPECT_NEAR(angle, FR_PI - 1e-9, 1e-15);
}

TEST(Vectors, CosinesOfUnitVectorsFitAcos) {
  for (int i = 1; i < 1000; ++i) {
    const FRUnitVector u(i, 1. / i, i % 7);
    // Rounding can push the product of a unit vector with itself just past 1, where acos gives
    // NaN.
    EXPECT_FALSE(std::isnan(std::acos(u % u))) << i;
    EXPECT_FALSE(std::isnan(std::acos(u % -u))) << i;
  }
}

TEST(Positions, FeetOnLinesAndPlanes) {
  const FRPosition p(1, 2, 3), root(0, 0, 1);
  EXPECT_EQ(p.project(root, {0, 0, 5}), FRPosition(0, 0, 3));
  // Without a direction the line shrinks to its root, whereas a plane without a normal leaves the
  // point where it is.
  EXPECT_EQ(p.project(root, {}), root);
  EXPECT_EQ(p.project_on_plane(root, {0, 0, -5}), FRPosition(1, 2, 1));
  EXPECT_EQ(p.project_on_plane(root, {}), p);
  EXPECT_TRUE(p.is_on_line(FRVector(0, 0, 1), FRPosition(1, 2, 0)));
  EXPECT_FALSE(p.is_on_line(FRVector(0, 0, 1), FRPosition(1, 2.1, 0)));
  EXPECT_TRUE(p.is_on_line(FRVector(0, 0, 1), FRPosition(1, 2.1, 0), 0.2));
  EXPECT_TRUE(p.is_on_plane(FRVector(0, 0, 1), FRPosition(7, 7, 3)));
  EXPECT_FALSE(p.is_on_plane(FRVector(0, 1, 1), FRPosition(1, 2, 4)));
}
