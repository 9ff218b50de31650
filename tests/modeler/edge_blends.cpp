#include <gtest/gtest.h>

#include <cmath>

#include "tests/modeler/shape_checks.h"
#include "tests/solids.h"

// The bevels along the sides turn with the round in the inner corner, and come to a mitre without it.
TEST(EdgeBlends, GoWithTheRoundThatTheyFollow) {
  const struct {
    const char* what;
    double depth, radius;
  } cases[] = {{"longer than wide", 20, 4}, {"wider than long", 13, 8}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const Part angle = Block(30, c.depth, 20) - Block(25, c.depth, 15).At(5, 0);
    const double side = c.depth / 2, inset = c.radius * (1 - std::sqrt(0.5));
    const FRPosition corner(-7.5, 0, -15), round(-7.5 + inset, 0, -15 + inset);
    const FRPosition rims[] = {{-7.5, -side, -5}, {5, -side, -15}, {-7.5, side, -5}, {5, side, -15}};
    const Part beveled = Chamfer(Fillet(angle, c.radius, {corner}), 1, {rims[1], rims[3]});
    MOD_BODY body = beveled;
    EXPECT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, {round})), 1);
    const Part sharp = Chamfer(angle, 1, {rims[0], rims[1], rims[2], rims[3]});
    EXPECT_EQ(body.num_faces(), sharp.Body().num_faces());
    EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf(sharp.Shape()), 1e-4);
    EXPECT_TRUE(IsValid(body));
  }
}

// Behind the bevel lies the thin wall of a cup, and the way there leads through the open.
TEST(EdgeBlends, GoFromTheFlangeOfAThinCup) {
  const Part cup = Cylinder(46, 3) + Cylinder(30.2, 20).At(0, 0, 20) - Cylinder(30, 21).At(0, 0, 18);
  MOD_BODY body = Chamfer(cup, 1, {{23, 0, -3}});
  ASSERT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, {{22.5, 0, -2.5}})), 1);
  EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf(cup.Shape()), 1e-4);
}

TEST(EdgeBlends, StayWhereTheCornerWouldBeASpike) {
  const struct {
    double degrees;
    int goes;
  } cases[] = {{30, 1}, {10, 0}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.degrees);
    constexpr double kRadius = 0.5;
    const double angle = c.degrees * std::acos(-1) / 180, half = angle / 2;
    const FRPosition tip(-10, 0, 0);
    const Part wedge = Block(20, 10, 20) - Block(60, 60, 30).Facing(std::sin(angle), 0, std::cos(angle)).At(-10, 0);
    MOD_BODY body = Fillet(wedge, kRadius, {tip});
    const double off = kRadius / std::sin(half) - kRadius;
    const FRPosition round = tip + off * FRVector(std::cos(half), 0, -std::sin(half));
    EXPECT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, {round})), c.goes);
    EXPECT_EQ(body.num_faces(), c.goes ? 5 : 6);
  }
}
