#include <gtest/gtest.h>

#include "pockets/recognizers/corner_through_recognizer.h"
#include "tests/pockets/found_pockets.h"

namespace {

using CornerPockets = FoundPockets<McPocketCornerThroughRecognizer>;

/// A plate with a notch in its far side.
Part Notched() {
  return Plate(20) - Block(30, 20, 20).At(0, 30);
}

}  // namespace

TEST(CornerPockets, AreNotchesWithAllTheirWalls) {
  const Part rounded = Fillet(Notched(), 4, {{15, 20, -10}, {-15, 20, -10}});
  const struct {
    const char* what;
    Part part;
    int walls, fillets;
    FRUnitVector axis;
    FRPosition bottom;
  } cases[] = {
      {"notch", Notched(), 3, 0, -FRZAxis, {0, 25, -20}},
      {"corner", Plate(20) - Block(30, 20, 20).At(50, 30), 2, 0, -FRZAxis, {42.5, 25, -20}},
      {"round end",
       Plate(20) - Block(20, 30, 20).At(0, 30) - Cylinder(20, 20).At(0, 15),
       3,
       0,
       -FRZAxis,
       {0, 17.5, -20}},
      {"rounded corners", rounded, 3, 2, -FRZAxis, {0, 25, -20}},
      {"rounded mouth", Fillet(Notched(), 4, {{15, 30, -10}, {-15, 30, -10}}), 3, 2, -FRZAxis, {0, 23, -20}},
      {"rounded rim", Fillet(rounded, 1, {{0, 20, 0}}), 3, 7, -FRZAxis, {0, 25, -20}},
      {"chamfered rim", Chamfer(Notched(), 1, {{0, 20, 0}, {-15, 25, 0}, {15, 25, 0}}), 3, 3, -FRZAxis, {0, 25, -20}},
      {"notch in a notch", Notched() - Block(10, 30, 20).At(0, 20), 7, 0, -FRZAxis, {0, 17.5, -20}},
      {"slot", Plate(20) - Block(30, 60, 10), 3, 0, FRYAxis, {0, 30, -5}},
      {"T-slot", Plate(20) - Block(10, 60, 5) - Block(20, 60, 5).At(0, 0, -5), 7, 0, FRYAxis, {0, 30, -5}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const CornerPockets found(c.part);
    ASSERT_EQ(found.features.Count(), 1);
    const FRMcPocketFeature& pocket = *found.features[0];
    EXPECT_EQ(pocket.GetType(), FRMcFeatureType::CornerThrough);
    EXPECT_EQ(pocket.GetCreatedShellFaces().Count(), c.walls);
    EXPECT_EQ(pocket.GetFillets().Count(), c.fillets);
    EXPECT_EQ(pocket.GetSharedShellFaces().Count(), 2);
    // One edge for each joint of the walls, the blends between them and the faces beside the notch.
    EXPECT_EQ(pocket.GetShellEdges().Count(), pocket.GetOrderedShellFaces().Count() - 1);
    EXPECT_EQ(AxisOf(pocket), c.axis);
    EXPECT_EQ(BottomOf(pocket), c.bottom);
    const MOD_FACE base = pocket.GetSharedEndFaces2()[0], far = pocket.GetSharedEndFaces1()[0];
    EXPECT_EQ(base.planar_normal(), -c.axis);
    EXPECT_EQ(far.planar_normal(), c.axis);
  }
}

/// The round along a rim hides the rounded corners below it: only the face on that side shows a notch
/// that leads through, also when it was met before as the end of another notch.
TEST(CornerPockets, AreFoundFromEitherSide) {
  const Part both = Notched() - Block(30, 20, 20).At(0, -30);
  const Part rim = Fillet(both, 1, {{0, 20, 0}, {15, 25, 0}, {-15, 25, 0}});
  const Part part = Fillet(rim, 2, {{15, 20, -10}, {-15, 20, -10}});
  const FRPosition top(45, 0, 0), bottom(45, 0, -20);
  EXPECT_EQ(CornerPockets(part, {top, bottom}).features.Count(), 2);
  EXPECT_EQ(CornerPockets(part, {bottom, top}).features.Count(), 2);
}

TEST(CornerPockets, AreFoundOnceEach) {
  const Part comb =
      Plate(20) - Block(10, 20, 20).At(0, 30) - Block(10, 20, 20).At(20, 30) - Block(10, 20, 20).At(50, 30);
  EXPECT_EQ(CornerPockets(comb).features.Count(), 3);
  EXPECT_EQ(CornerPockets(Plate(20) - Block(30, 20, 10).At(0, 30)).features.Count(), 0);  // has a floor
  EXPECT_EQ(CornerPockets(Plate(20) - Block(30, 20, 20)).features.Count(), 0);            // has no notch

  CornerPockets twice(Notched());
  McPocketCornerThroughRecognizer(FRMcPocketRecognitionOptions()).RecognizeBody(twice.body, twice.features);
  EXPECT_EQ(twice.features.Count(), 1);
}
