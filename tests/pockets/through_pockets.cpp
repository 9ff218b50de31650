/*
 * Looks for passages through a part, mostly with the through recognizer alone and in a few tests
 * by calling the library's functions. FoundPockets is given a part, with options where they
 * matter, and holds the features found; the tests then compare walls, blends, end faces and axes.
 * Tests that call the functions directly open a session and delete the clues, pockets or clusters
 * that they are given.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepOffsetAPI_ThruSections.hxx>
#include <TopoDS_Wire.hxx>
#include <tuple>

#include "pockets/recognizers/through_recognizer.h"
#include "tests/pockets/found_pockets.h"

namespace {

using ThroughPockets = FoundPockets<McPocketThroughRecognizer>;
using Options = FRMcPocketRecognitionOptions;

/// What a drafted window takes out of a plate.
Part Funnel(double dx, double dy, double depth = 20) {
  // Solid and ruled, so the four sides between the rectangles are flat. The mouth is 30 x 20 at z
  // = 0; with 26 x 16 at the bottom each wall leans in by 2 over a depth of 20.
  BRepOffsetAPI_ThruSections sections(true, true);
  for (const auto& [x, y, z] : {std::tuple(15., 10., 0.), std::tuple(dx / 2, dy / 2, -depth)})
    sections.AddWire(BRepBuilderAPI_MakePolygon({-x, -y, z}, {x, -y, z}, {x, y, z}, {-x, y, z}, true));
  return Part(sections.Shape());
}

Part Window() {
  return Plate(20) - Block(30, 20, 20);
}
// Middles of the window's upright edges; kRim has those of the edges around its mouth.
const std::initializer_list<FRPosition> kCorners = {{15, 10, -10}, {15, -10, -10}, {-15, 10, -10}, {-15, -10, -10}};
const std::initializer_list<FRPosition> kRim = {{15, 0, 0}, {-15, 0, 0}, {0, 10, 0}, {0, -10, 0}};

int StopAtPocket(int code, ...) {
  // The answer 0 at the first pocket ends the search, so a second window is never reached.
  return code != FRMessageCode(FRMsg::FRMCPOCKET_POST_FEATURE_RECOG);
}

}  // namespace

TEST(ThroughPockets, RunFromTheirExitsToTheOpening) {
  // Walls include the rounds in the corners but not the blends of the mouth, while blends count
  // both: corners rounded after a chamfered rim give 4 + 4 = 8 walls and 4 + 4 = 8 blends. There
  // is one exit unless the row says otherwise.
  const struct {
    const char* what;
    Part part;
    int walls, blends, exits = 1;
  } cases[] = {
      {"sharp", Window(), 4, 0},
      {"rounded corners", Fillet(Window(), 4, kCorners), 8, 4},
      {"rounded mouth", Fillet(Window(), 1, kRim), 4, 4},
      {"chamfered mouth", Chamfer(Window(), 1, kRim), 4, 4},
      {"rounded after its rim", Fillet(Chamfer(Window(), 1, kRim), 4, kCorners), 8, 8},
      // The rim's rounds meet above the corners, so that no edge of the opening leads into those.
      {"rounded twice", Fillet(Fillet(Window(), 1, kRim), 2, kCorners), 8, 12},
      {"drafted", Plate(20) - Funnel(26, 16), 4, 0},
      {"drafted and rounded", Fillet(Plate(20) - Funnel(26, 16), 2, kCorners), 8, 4},
      {"between two arcs", Plate(20) - (Cylinder(40, 20).At(0, 15) - (Cylinder(80, 20) - Cylinder(40, 20).At(0, -15))),
       2, 0},
      {"drilled wall", Window() - Cylinder(5, 60).Facing(0, 1, 0).At(0, 35, -10), 4, 0},
      // The wall towards the side is left in two pieces.
      {"side window", Window() - Block(30, 40, 6).At(0, -20, -7), 5, 0, 2},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const ThroughPockets found(c.part);
    ASSERT_EQ(found.features.Count(), 1);
    const FRMcPocketFeature& pocket = *found.features[0];
    EXPECT_EQ(pocket.GetType(), FRMcFeatureType::Through);
    EXPECT_EQ(pocket.GetCreatedShellFaces().Count(), c.walls);
    EXPECT_EQ(pocket.GetFillets().Count(), c.blends);
    EXPECT_EQ(pocket.GetSharedEndFaces2().Count(), c.exits);
    // The first list of end faces holds the opening, the second the exits. The axis has to point
    // out of the opening and against the normal of the exit.
    const MOD_FACE top = pocket.GetSharedEndFaces1()[0], exit = pocket.GetSharedEndFaces2()[0];
    EXPECT_EQ(AxisOf(pocket), top.planar_normal());
    EXPECT_EQ(AxisOf(pocket), -exit.planar_normal());
    // The bottom point lies in the plane of the opening, on the middle line of the window. The
    // plane is level, so any point of the face gives its z.
    EXPECT_EQ(BottomOf(pocket), FRPosition(0, 0, top.get_point_on_face().z()));
  }
}

/// Many systems write every round face as two halves.
TEST(ThroughPockets, MayOpenOverTheJointOfSplitFaces) {
  const Part tube = Cylinder(60, 100) - Cylinder(50, 100);
  const Part halves = (tube - Block(60, 60, 100).At(0, 30)) + (tube - Block(60, 60, 100).At(0, -30));
  // Neither the joint alone nor a round hole across it is a pocket; the rectangular window further
  // down is one, and it crosses the joint as well.
  EXPECT_EQ(ThroughPockets(halves).features.Count(), 0);
  EXPECT_EQ(ThroughPockets(halves - Drill(10, 20).Facing(1, 0, 0).At(35, 0, -50)).features.Count(), 0);
  const Part crossing = Block(60, 60, 60) - Drill(10, 60) - Drill(10, 60).Facing(1, 0, 0).At(30, 0, -30);
  const Part openToTheSide = Fillet(Plate(20), 2, {{0, 30, 0}, {0, 30, -20}}) - Cylinder(14, 20).At(0, 26);
  for (const Part& part : {crossing, openToTheSide}) EXPECT_EQ(ThroughPockets(InHalves(part)).features.Count(), 0);
  const ThroughPockets found(halves - Block(20, 10, 20).Facing(1, 0, 0).At(35, 0, -50));
  ASSERT_EQ(found.features.Count(), 1);
  EXPECT_EQ(found.features[0]->GetCreatedShellFaces().Count(), 4);
  EXPECT_EQ(AxisOf(*found.features[0]), FRXAxis);
}

/// A bar lower than the plate leaves the window's long walls whole.
TEST(ThroughPockets, LieOnBothSidesOfALowBar) {
  const ThroughPockets found(Window() + Block(4, 20, 10).At(0, 0, -10));
  ASSERT_EQ(found.features.Count(), 2);
  // One short wall and one side of the bar belong to a single passage, but the two long walls
  // count in both: 2 + 2 = 4.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(found.features[i]->GetCreatedShellFaces().Count(), 4);
}

/// Straight on from the middle of its mouth, a narrow wall then ends at its own side.
TEST(ThroughPockets, MayEndAtSlantedFaces) {
  const Part above = Block(200, 200, 50).Facing(-1, 0, -2).At(0, 0, -10),
             below = Block(200, 200, 50).Facing(1, 0, 2).At(0, 0, -40);
  const ThroughPockets found(Block(60, 60, 40) - above - below - Block(4, 20, 60));
  ASSERT_EQ(found.features.Count(), 1);
  EXPECT_EQ(found.features[0]->GetCreatedShellFaces().Count(), 4);
  // The end faces slope, so the axis can't be the normal of either.
  EXPECT_TRUE(parallel(AxisOf(*found.features[0]), FRZAxis));
}

TEST(ThroughPockets, AreNeitherHolesNorBlind) {
  // Two plates, each with half a bore in its edge, are joined so that the halves make one hole
  // with its wall in two pieces.
  const Part halves = Plate(20, 50) - Drill(12, 20).At(25, 0) + (Plate(20, 50) - Drill(12, 20).At(-25, 0)).At(50, 0);
  // The last part, a funnel 10 deep over a shaft that goes down to 15, stops short of the
  // underside at 20.
  for (const Part& part :
       {Plate(20) - Drill(12, 20), Chamfer(Plate(20) - Drill(12, 20), 1, {{6, 0, 0}}), halves,
        Plate(20) - Block(30, 20, 10), Plate(20) - Funnel(26, 20), Plate(20) - Funnel(20, 10, 10) - Block(20, 10, 15)})
    EXPECT_EQ(ThroughPockets(part).features.Count(), 0);

  // Funnel(26, 20) leans on two sides only and is straight on the others, which takes the option
  // for uneven drafts.
  Options drafts, holes;
  drafts.SetAllowNonUniformDrafts(1);
  holes.SetAllowHolesFlag(1);
  EXPECT_EQ(ThroughPockets(Plate(20) - Funnel(26, 20), drafts).features.Count(), 1);
  EXPECT_EQ(ThroughPockets(Plate(20) - Drill(12, 20), holes).features.Count(), 1);
  holes.SetHoleDiameterControl(10);  // what is larger is a pocket
  // The bore of 12 is found and that of 8 isn't, though holes are still allowed.
  EXPECT_EQ(ThroughPockets(Plate(20) - Drill(12, 20) - Drill(8, 20).At(30, 0), holes).features.Count(), 1);
}

TEST(ThroughPockets, InTheFloorOfABlindOneRestOnIt) {
  const ThroughPockets found(Window() - Block(50, 40, 8));
  ASSERT_EQ(found.features.Count(), 1);
  // Here the floor of the blind pocket is the exit, so the passage opens at the underside and its
  // axis points down.
  EXPECT_EQ(found.features[0]->GetSharedEndFaces2()[0], FaceAt(found.body, {20, 0, -8}));
  EXPECT_EQ(AxisOf(*found.features[0]), -FRZAxis);
}

TEST(ThroughPockets, RunStraightWhereTheirWallsChangeSlope) {
  Options drafts;
  drafts.SetAllowNonUniformDrafts(1);
  // The lower funnel is the upper one turned over; set at the underside, it meets the other in a
  // waist of 20 x 10 halfway down.
  const Part upper = Funnel(20, 10, 10), lower = upper.Facing(0, 0, -1);
  for (const Part& part : {Plate(20) - upper - lower.At(0, 0, -20), Plate(20) - upper - Block(20, 10, 20)}) {
    const ThroughPockets found(part, drafts);
    // How many pieces are found is left open; their direction is what counts.
    EXPECT_GT(found.features.Count(), 0);
    for (const FRMcPocketFeature* pocket : found.features) EXPECT_TRUE(parallel(AxisOf(*pocket), FRZAxis));
  }
}

TEST(ThroughPockets, AreSeenOnABodyThatFacesInwards) {
  const PocketSession session;
  const Part rounded = Fillet(Window(), 1, kRim);
  const MOD_BODY inwards = Part(rounded.Shape().Reversed());
  AFRList<FRMcPocketCluster*> clusters;
  Options options;
  // The sense that finds nothing goes first, so the cluster found in the second round is still
  // there for the checks below.
  for (const int sense : {1, 0}) {
    options.SetBodySenseFlag(sense);
    FRMcPocketRecognizeFeatures(inwards, clusters, options);
    EXPECT_EQ(clusters.Count(), sense ? 0 : 1);
  }
  EXPECT_EQ(clusters[0]->GetFeatures()[0]->GetFillets().Count(), 4);
  FRMcPocketDeleteClusters(clusters);
}

TEST(ThroughPockets, HostsCanStopTheSearch) {
  afr_register_notifications(StopAtPocket, nullptr);
  const ThroughPockets found(Plate(20) - Block(30, 20, 20).At(-20, 0) - Block(30, 20, 20).At(20, 0));
  afr_register_notifications(nullptr, nullptr);
  EXPECT_EQ(found.features.Count(), 1);
}

TEST(ThroughPockets, OfOneFaceGiveCluesAndFeatures) {
  const PocketSession session;
  const MOD_BODY body = Window() - Block(10, 5, 8).At(0, 12.5);  // a wall stands on a ledge
  const MOD_FACE top = FaceAt(body, {45, 25, 0}), bottom = FaceAt(body, {45, 25, -20});
  AFRList<McThroughPocketClue*> clues;
  Options options;
  // A side face without an opening gives no clue, and that is no error.
  EXPECT_EQ(FRMcPocketFindTopCoEdgesOfPocket(FaceAt(body, {50, 0, -10}), options, clues).GetErrorCode(), 0);
  options.SetEdgeRecognitionFlag(1);
  // With edge recognition on, the top, whose opening has a notch, gives code 1 and no clue, while
  // the underside, where the opening is a plain rectangle, gives one.
  EXPECT_EQ(FRMcPocketFindTopCoEdgesOfPocket(top, options, clues).GetErrorCode(), 1);
  EXPECT_EQ(clues.Count(), 0);
  FRMcPocketFindTopCoEdgesOfPocket(bottom, options, clues);
  ASSERT_EQ(clues.Count(), 1);
  EXPECT_EQ(clues[0]->WallFaces.Count(), 4);
  EXPECT_EQ(clues[0]->NumTopCoedges, 4);

  FRMcPocketFeature *pocket = nullptr, *again = nullptr;
  FRMcPocketRecognizeThroughPockets(bottom, clues[0]->TopCoedges, options, pocket);
  // The same edges a second time: the pocket has been handed out already, so the pointer has to
  // stay null.
  FRMcPocketRecognizeThroughPockets(bottom, clues[0]->TopCoedges, options, again);
  ASSERT_TRUE(pocket);
  EXPECT_EQ(pocket->GetCreatedShellFaces().Count(), 4);
  EXPECT_FALSE(again);
  delete pocket;
  delete clues[0];
}

TEST(ThroughPockets, AreFoundFromTheirRoundedOpening) {
  const PocketSession session;
  const MOD_BODY body = Fillet(Fillet(Window(), 1, kRim), 2, kCorners);
  const MOD_FACE top = FaceAt(body, {45, 25, 0});
  AFRList<McThroughPocketClue*> clues;
  Options options;
  FRMcPocketFindTopCoEdgesOfPocket(top, options, clues);
  ASSERT_EQ(clues.Count(), 1);
  FRMcPocketFeature* pocket = nullptr;
  FRMcPocketRecognizeThroughPockets(top, clues[0]->TopCoedges, options, pocket);
  // The clue has to live until the call above has used its edges.
  delete clues[0];
  ASSERT_TRUE(pocket);
  // Four flat walls and the four rounds in the corners; the blends of the mouth aren't among them.
  EXPECT_EQ(pocket->GetCreatedShellFaces().Count(), 8);
  delete pocket;
}
