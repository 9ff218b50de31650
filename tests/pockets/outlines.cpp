/*
 * Recognises pockets in small solid parts and compares their outlines, written as rounded areas
 * with numbers of sides, with the expected text. Outlines turns the recognised clusters into that
 * text; ExpectWallsOnAllSides checks that the face mapped to each side of an outline really runs
 * along it. Both pass over islands. The tests vary the shapes, the lean of the walls and the
 * options of the recognition.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <sstream>

#include "tests/pockets/recognised.h"

namespace {

MOD_FACE OutlineOf(const FRMcPocketFeature& pocket) {
  return MOD_BODY(pocket.GetProfileSheetBody()).face();
}

/// Area and number of sides of each pocket's outline, the smallest first.
std::string Outlines(const RecognisedPockets& found) {
  std::vector<std::pair<double, int>> outlines;
  for (FRMcPocketCluster* cluster : found.clusters) {
    for (const FRMcPocketFeature* pocket : cluster->GetFeatures()) {
      if (pocket->GetType() == FRMcFeatureType::Island) continue;
      const MOD_FACE outline = OutlineOf(*pocket);
      // Rounded to a tenth so that the text can be compared exactly: 40 x 30 with four corners of
      // radius 3 has 1200 - (4 - pi) * 9 = 1192.27, written as 1192.3.
      outlines.emplace_back(std::round(outline.area(1e-6) * 10) / 10, outline.num_edges());
    }
  }
  std::sort(outlines.begin(), outlines.end());
  std::ostringstream text;
  // While tellp() is 0 nothing has been written, so the first outline gets no comma.
  for (const auto& [area, sides] : outlines) text << (text.tellp() > 0 ? ", " : "") << area << " in " << sides;
  return text.str();
}

/// Whether the side runs along the wall that is said to stand on it.
bool StandsOn(const FRFACE* wall, const MOD_EDGE& side) {
  // The middle of the side is measured against the wall's geometry, and a null wall counts as a
  // failure.
  const FRPosition middle = side.mid_pos();
  return wall && MOD_FACE(*wall).geometry().GetClosestPoint(middle) == middle;
}

void ExpectWallsOnAllSides(const RecognisedPockets& found) {
  for (FRMcPocketCluster* cluster : found.clusters) {
    for (FRMcPocketFeature* pocket : cluster->GetFeatures()) {
      if (pocket->GetType() == FRMcFeatureType::Island) continue;
      MODENT_LIST sides;
      OutlineOf(*pocket).all_edges(sides);
      for (const MOD_EDGE side : sides) EXPECT_TRUE(StandsOn(pocket->GetEdgeFaceMap().Find(side), side));
    }
  }
}

const Part kPocket = Plate(20) - Block(40, 30, 8);
const Part kDivided = kPocket + Block(4, 30, 3).At(0, 0, -5);
const std::initializer_list<FRPosition> kFloorEdges = {{20, 0, -8}, {-20, 0, -8}, {0, 15, -8}, {0, -15, -8}};

}  // namespace

TEST(PocketOutlines, FollowTheWallsAtTheBottom) {
  const Part round = Plate(20) - Cylinder(40, 8) + Cylinder(10, 5).At(0, 0, -3);
  // The number of sides also tells where walls are split. In the divided pocket the rib leaves two
  // cells of 18 x 30 = 540, and the outline above it, 40 x 30, has eight sides because each long
  // side falls into three pieces at the rib. The round notch takes 100.7 from the plate's 6000:
  // its circle of radius 6 is centred 4 inside the border, and what lies beyond isn't counted.
  const struct {
    const char* what;
    Part part;
    const char* outlines;
  } cases[] = {
      {"sharp", kPocket, "1200 in 4"},
      {"rounded corners", Fillet(kPocket, 3, {{20, 15, -4}, {-20, 15, -4}, {20, -15, -4}, {-20, -15, -4}}),
       "1192.3 in 8"},
      {"rounded floor", Fillet(kPocket, 2, kFloorEdges), "1200 in 4"},
      {"with an island", kPocket + Block(10, 10, 5).At(0, 0, -3), "1200 in 4"},
      {"open on two sides", Plate(20) - Block(100, 10, 5), "1000 in 4"},
      {"open on one side, rounded floor", Fillet(Plate(20) - Block(20, 60, 5).At(40, 0), 1, {{30, 0, -5}}),
       "1200 in 4"},
      {"through", Plate(20) - Block(40, 30, 20), "1200 in 4"},
      {"through the wall of a tube, turned",
       Cylinder(40, 60) - Cylinder(34, 60) - Block(12, 10, 30).Facing(10, 3, 0).At(30, 9, -30), "120 in 4"},
      {"pocket in a pocket", kPocket - Block(10, 10, 13), "100 in 4, 1200 in 4"},
      {"divided by a low rib", kDivided, "540 in 4, 540 in 4, 1200 in 8"},
      {"with a deeper part at its side", kPocket - Block(10, 10, 13).At(15, 0), "100 in 4, 1200 in 6"},
      {"about a boss, up to a rounded edge of a turned part",
       (Fillet(Plate(20), 3, {{50, 0, 0}}) + Block(10, 10, 5).At(0, 0, 5)).Facing(1, 2, 3), "6000 in 4"},
      {"the same with a round notch in its border",
       Fillet(Plate(20), 3, {{-50, 0, 0}}) + Block(10, 10, 5).At(0, 0, 5) - Cylinder(12, 8).At(46, 10), "5899.3 in 6"},
      {"round, about a boss", round, "1256.6 in 1"},
      {"round, about a boss, rounded floor", Fillet(round, 2, {{20, 0, -8}}), "1256.6 in 1"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const RecognisedPockets found(c.part.Body());
    EXPECT_EQ(Outlines(found), c.outlines);
    ExpectWallsOnAllSides(found);
  }
}

TEST(PocketOutlines, OfABoreDontNeedItsRims) {
  FRMcPocketRecognitionOptions options;
  options.SetAllowHolesFlag(1);
  const RecognisedPockets found(Chamfer(Plate(20) - Drill(20, 20), 1, {{10, 0, 0}, {10, 0, -20}}), options);
  // A diameter of 20 gives 100 * pi = 314.2; the chamfers, which widen the ends to 22, add
  // nothing.
  EXPECT_EQ(Outlines(found), "314.2 in 1");
  ExpectWallsOnAllSides(found);
}

TEST(PocketOutlines, OfLeaningWallsAreTakenAtEachPocketsOwnDepth) {
  MOD_BODY body = kDivided;
  MODENT_LIST walls;
  for (const FRPosition& wall : {FRPosition(20, 0, -1), {-20, 0, -1}, {0, 15, -1}, {0, -15, -1}})
    walls.push(FaceAt(body, wall));
  // The walls pivot about z = 0 and come in by a tenth of the depth. At 5 the outline is 39 x 29 =
  // 1131; at 8 the cells are (38.4 - 4) / 2 = 17.2 by 28.4, or 488.5 each.
  ASSERT_TRUE(body.taper_faces(walls, {0, 0, 0}, FRZAxis, -std::atan(0.1)));
  for (const FRUnitVector& axis : {FRZAxis, FRUnitVector(1, 2, 3)}) {
    // The turns add up, as the body isn't put back between them.
    body.transform(GetRotateTransf(1, axis));
    const RecognisedPockets found(body);
    EXPECT_EQ(Outlines(found), "488.5 in 4, 488.5 in 4, 1131 in 4");
    ExpectWallsOnAllSides(found);
  }
}

TEST(PocketOutlines, AreTheSameWhicheverWayTheyAreFound) {
  // The deeper slot has all of its 30 x 60 = 1800, and the shallower one keeps the 50 x 30 = 1500
  // beside it.
  const Part overlapping = Plate(40, 100, 80) - Block(80, 30, 15).At(0, -15) - Block(30, 60, 30).At(-25, 0);
  // Here the upper step counts whole, 90 x 70 = 6300, over the lower step's 90 x 30 = 2700, and
  // the drilled post isn't subtracted.
  const Part postInLowerStep = Plate(40, 100, 80) - Block(90, 70, 15) - Block(90, 30, 35).At(0, -20) +
                               Cylinder(10, 7).At(-30, -20, -28) - Drill(4, 10).At(-30, -20, -28);
  const struct {
    const char* what;
    Part part;
    const char* outlines;
  } cases[] = {
      {"divided", kDivided, "540 in 4, 540 in 4, 1200 in 8"},
      {"overlapping", overlapping, "1500 in 4, 1800 in 4"},
      {"a drilled post in the lower step", postInLowerStep, "2700 in 4, 6300 in 6"},
      {"a round slot in the end of the plate", Plate(20) - Cylinder(70, 4).At(-50, 0, -8), "1802.2 in 5"},
      {"a slot beside a boss", Plate(20) - Block(10, 60, 8) + Block(10, 10, 5).At(-30, 0, 5), "600 in 4, 6000 in 8"},
      {"a boss beside a slot", Plate(20) - Block(10, 60, 8) + Block(10, 10, 5).At(30, 0, 5), "600 in 4, 6000 in 8"},
  };
  for (const int edges : {0, 1}) {
    for (const int simulated : {0, 1}) {
      for (const int sense : {0, 1}) {
        FRMcPocketRecognitionOptions options;
        options.SetEdgeRecognitionFlag(edges);
        options.SetSimulatedSuppressionFlag(simulated);
        options.SetBodySenseFlag(sense);
        for (const auto& c : cases) {
          MOD_BODY body = c.part;
          // A body sense of 0 goes with faces that point inwards, so the body is reversed to
          // match.
          if (!sense) body.reverse();
          EXPECT_EQ(Outlines(RecognisedPockets(body, options)), c.outlines) << c.what << edges << simulated << sense;
        }
      }
    }
  }
}
