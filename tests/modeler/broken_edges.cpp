#include <gtest/gtest.h>

#include <cmath>
#include <optional>

#include "tests/solids.h"

/// Chamfers and the patches between them stay with the part, or go with the hollow, but never run on into it.
TEST(Healing, LetsNoBrokenEdgesGrowTogether) {
  const Part shaft = Cylinder(30, 60), block = Block(60, 40, 20);
  const Part ring = Cylinder(40, 8) - Cylinder(22, 8), slot = Block(10, 60, 8);
  const Part frame = Chamfer(block, 0.5, {{30, 0, 0}, {-30, 0, 0}, {0, 20, 0}, {0, -20, 0}});
  const Part vee = shaft - (Cylinder(40, 8) - Cone(30, 22, 4) - Cone(22, 30, 4).At(0, 0, -4)).At(0, 0, -20);
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> named;
    std::optional<Part> left;  // none where nothing may change
  } cases[] = {
      {"the rims of a groove",
       Chamfer(shaft - ring.At(0, 0, -20), 0.5, {{0, 15, -20}, {0, 15, -28}}),
       {{11, 0, -24}, {13, 0, -20}, {13, 0, -28}},
       {}},
      {"those of a V-groove, which are free forms",
       InHalves(Chamfer(vee, 0.5, {{0, 15, -20}, {0, 15, -28}})),
       {{0, 13, -22}, {0, -13, -22}, {0, 13, -26}, {0, -13, -26}},
       {}},
      {"rounded ones, which run on smoothly",
       InHalves(Fillet(vee, 0.5, {{0, 15, -20}, {0, 15, -28}})),
       {{0, 13, -22}, {0, -13, -22}, {0, 13, -26}, {0, -13, -26}},
       {}},
      {"the corners at the ends of a slot",
       Chamfer(block - slot, 0.5,
               {{5, 0, 0}, {-5, 0, 0}, {0, 20, -8}, {5, 20, -4}, {-5, 20, -4}, {15, 20, 0}, {-15, 20, 0}}),
       {{0, 0, -8},
        {5, 0, -4},
        {-5, 0, -4},
        {5.25, 0, -0.25},
        {-5.25, 0, -0.25},
        {0, 19.75, -8.25},
        {5.25, 19.75, -4},
        {-5.25, 19.75, -4}},
       Chamfer(block, 0.5, {{0, 20, 0}})},
      {"the corners between a slot and a wider bore",
       Chamfer(block - slot - Cylinder(16, 20), 0.5,
               {{5, 13, 0},
                {5, -13, 0},
                {-5, 13, 0},
                {-5, -13, 0},
                {5, std::sqrt(39), -4},
                {5, -std::sqrt(39), -4},
                {-5, std::sqrt(39), -4},
                {-5, -std::sqrt(39), -4}}),
       {{0, 8, -14}},
       {}},
      {"the corner of a step",
       Chamfer(block - Block(60, 60, 8).At(40, 0), 0.5, {{20, 20, -8}, {30, 0, -8}, {30, 20, -14}}),
       {{20, 0, -8}, {10, 0, -4}, {20, 19.75, -8.25}, {29.75, 0, -8.25}},
       {}},
      {"the top of a chamfered frame, which is narrow as well",
       Chamfer(frame - Block(56, 36, 8), 0.5, {{28, 0, 0}, {-28, 0, 0}, {0, 18, 0}, {0, -18, 0}}),
       {{0, 0, -8},
        {28, 0, -4},
        {-28, 0, -4},
        {0, 18, -4},
        {0, -18, -4},
        {28.25, 0, -0.25},
        {-28.25, 0, -0.25},
        {0, 18.25, -0.25},
        {0, -18.25, -0.25}},
       frame},
  };
  constexpr double kBreaks = 2;  // volume of those that may go with the hollow or stay
  for (const auto& c : cases) {
    MOD_BODY body = c.part;
    EXPECT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, c.named)), c.left.has_value()) << c.what;
    EXPECT_NEAR(VolumeOf(body), VolumeOf(c.left.value_or(c.part)), kBreaks) << c.what;
  }
}
