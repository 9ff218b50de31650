/*
 * Cuts channels, keyways, flats and windows into solids, breaks some of their edges, and expects
 * the recognition behind RecognisedPockets to give one cluster with its axis along Z. Edges are
 * picked by points worked out from the sizes of the solids, so whoever changes a size must change
 * the points too.
 */
#include <gtest/gtest.h>

#include "pockets/model/axis.h"
#include "tests/pockets/recognised.h"

/// Chamfers and rounds that a workshop adds change neither how many pockets there are nor where they go.
TEST(BrokenEdges, LeaveOnePocketThatGoesDown) {
  const Part channel = Plate(20) - Block(100, 20, 8);
  const Part shaft = Cylinder(30, 100).Facing(1, 0, 0).At(50, 0, -15);
  const Part keyway = shaft - Block(30, 8, 4), flat = shaft - Block(30, 60, 4);
  // The shaft's axis is 15 below zero, so the rim at y = 4 lies at sqrt(225 - 16) - 15, about
  // -0.54.
  const double rim = std::sqrt(15. * 15 - 4 * 4) - 15;
  // The inner block spans z -1 to -19, just between the two chamfers of 1 on a plate of 20.
  const Part window = Plate(20) - Block(30, 20, 20), inWall = Block(10, 10, 18).At(0, 15, -1);
  const std::initializer_list<FRPosition> rims = {{15, 0, 0},   {-15, 0, 0},   {0, 10, 0},   {0, -10, 0},
                                                  {15, 0, -20}, {-15, 0, -20}, {0, 10, -20}, {0, -10, -20}};
  const Part outside = Block(200, 200, 40);
  // The sides lean 1 in 20: at z = -4 they have moved in by 0.2, which puts the corners at x = 5.2
  // and y = 14.8.
  const Part drafted = Plate(20) - (Block(60, 40, 8).At(30, 0) - outside.Facing(0, -20, 1).At(0, 15) -
                                    outside.Facing(0, 20, 1).At(0, -15) - outside.Facing(20, 0, 1).At(5, 0));
  const struct {
    const char* what;
    Part part;
  } cases[] = {
      {"channel, an end of its floor", Chamfer(channel, 0.5, {{50, 0, -8}})},
      {"keyway, its rim", Chamfer(keyway, 0.5, {{0, 4, rim}, {0, -4, rim}, {15, 0, 0}, {-15, 0, 0}})},
      {"flat, its shoulders", Fillet(flat, 0.5, {{15, 0, 0}, {-15, 0, 0}})},
      {"flat, one of its long sides", Chamfer(flat, 0.5, {{0, std::sqrt(15. * 15 - 11 * 11), -4}})},
      {"drafted open pocket, its corners", Fillet(drafted, 5, {{5.2, 14.8, -4}, {5.2, -14.8, -4}})},
      {"window with a wall in pieces, both rims", Chamfer(window, 1, rims) - inWall + inWall},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const RecognisedPockets found(c.part);
    EXPECT_EQ(found.Count(), 1);
    for (FRMcPocketCluster* cluster : found.clusters) EXPECT_TRUE(parallel(AxisOf(*cluster), FRZAxis));
  }
}
