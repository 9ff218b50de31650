/*
 * Builds small solids and open sheets of known shape and compares the regions, loops, volume
 * features and edge regions made from their faces and edges with counts worked out by hand. Faces
 * and edges are picked by a point that lies on them, so the coordinates in a test depend on the
 * sizes of its solid. Loops are compared through LoopSizes, which also checks that their fins are
 * chained without gaps.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "tests/topology/parts.h"

namespace {

/// A square pocket with a square and a round island.
Part WithIslands() {
  return Block(60, 60, 20) - Block(40, 40, 5) + Block(6, 6, 5).At(-10, 0) + Cylinder(6, 5).At(10, 0);
}

/// Four faces on top that meet at the origin.
Part Quadrants() {
  const Part block = Block(10, 10, 10);
  return block.At(-5, -5) + block.At(5, -5) + block.At(-5, 5) + block.At(5, 5);
}

/// Only these faces of a part.
MOD_BODY OpenSheet(const MOD_BODY& solid, const std::vector<FRPosition>& kept) {
  MODENT_LIST sheets;
  for (const MOD_FACE face : FacesAt(solid, kept)) sheets.push(face.make_sheet());
  MOD_BODY sheet;
  // Stitching joins the single sheets along their common edges into a body of its own. The singles
  // are then deleted here, while the result is left to the caller to delete.
  mil_modeler->StitchBodies(sheets, sheet, 0);
  for (int i = 0; i < sheets.num_ents(); ++i) MOD_BODY(sheets[i]).delete_body();
  return sheet;
}

// The sizes are sorted so that the order in which a region lists its loops doesn't matter.
std::vector<int> LoopSizes(const FRRegion& region) {
  std::vector<int> sizes;
  for (const FRBoundary* loop : region.GetOuterLoops()) {
    AFRList<FRFin*> fins;
    loop->GetFins(fins);
    for (const FRFin* fin : fins) {
      // A loop of one closed edge passes too: its fin is its own next, and the circle ends where
      // it starts.
      const MOD_COEDGE c = fin->GetCoedge(), next = fin->GetNext()->GetCoedge();
      EXPECT_EQ(c.end_pos(), next.start_pos());
      EXPECT_EQ(fin->GetNext()->GetPrevious(), fin);
    }
    sizes.push_back(fins.Count());
  }
  std::sort(sizes.begin(), sizes.end());
  return sizes;
}

TEST(Regions, HaveALoopForEachBorder) {
  const std::vector<FRPosition> floor = {{0, 10, -5}}, walls = {{20, 5, -3}, {-20, 5, -3}, {5, 20, -3}, {5, -20, -3}},
                                square = {{-10, 0, 0}, {-7, 0, -2}, {-13, 0, -2}, {-10, 3, -2}, {-10, -3, -2}},
                                diagonal = {{5, 5, 0}, {-5, -5, 0}};
  std::vector<FRPosition> pocket = floor;
  pocket.insert(pocket.end(), walls.begin(), walls.end());
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> faces;
    // The walls alone form a ring with 4 edges above and 4 below, hence {4, 4}. With the floor
    // added the lower ones lie inside, and the islands' outlines of 4 and 1 remain beside the
    // upper rim.
    std::vector<int> loops;
    // Groups are joined across edges. The two diagonal quadrants touch only at a corner, so they
    // are two groups, yet as one region they have a single loop of 4 + 4 = 8 fins.
    int groups;
  } cases[] = {
      {"floor round two islands", WithIslands(), floor, {1, 4, 4}, 1},
      {"floor and walls", WithIslands(), pocket, {1, 4, 4}, 1},
      {"walls", WithIslands(), walls, {4, 4}, 1},
      {"an island", WithIslands(), square, {4}, 1},
      {"faces that meet at a corner", Quadrants(), diagonal, {8}, 2},
      {"a face given twice", Quadrants(), {{5, 5, 0}, {5, 5, 0}}, {4}, 1},
      {"nothing", Quadrants(), {}, {}, 0},
  };
  for (const auto& c : cases) {
    const AFREntList<FRFACE> faces = FacesAt(c.part, c.faces);
    AFRList<FRRegion*> groups;
    EXPECT_EQ(LoopSizes(FRRegion(faces)), c.loops) << c.what;
    EXPECT_EQ(GetNumRegions(faces), c.groups) << c.what;
    EXPECT_EQ(CreateRegions(faces, groups), 1) << c.what;
    EXPECT_EQ(groups.Count(), c.groups) << c.what;
    DeleteRegions(groups);
  }
  MODENT_LIST all;
  Quadrants().Body().all_faces(all);
  EXPECT_TRUE(LoopSizes(FRRegion(ListOf<FRFACE>(all))).empty());
}

TEST(Regions, KnowWhatLiesAround) {
  const MOD_BODY body = Quadrants();
  const FRRegion quadrant(FacesAt(body, {{5, 5, 0}}));
  const AFREntList<FRFACE> across = FacesAt(body, {{5, -5, 0}, {-5, 5, 0}, {10, 5, -5}, {5, 10, -5}});
  EXPECT_TRUE(HoldSame(quadrant.GetNeighbourFaces(), across));

  AFREntList<FRFACE> adjacent = across;
  AFREntList<FRCOEDGE> spokes, external;
  adjacent.Append(FaceAt(body, {-5, -5, 0}));  // at the corner only
  AFREntList<FRFACE> found;
  EXPECT_EQ(quadrant.GetAdjacentFacesAndCoedges(found, spokes), 1);
  quadrant.GetOuterLoops()[0]->GetExternalCoedges(external);
  // Contained, not equal: sides of the other blocks also touch the quadrant, at (10, 0, 0) and (0,
  // 10, 0).
  EXPECT_TRUE(found.ContainsAll(adjacent));
  EXPECT_TRUE(HoldSame(spokes, external));
  for (const MOD_COEDGE c : spokes) {
    // A spoke runs towards the quadrant, so it is its end that lies on one of the four corners.
    const FRPosition end = c.end_pos();
    EXPECT_TRUE((end.x() == 0 || end.x() == 10) && (end.y() == 0 || end.y() == 10) && end.z() == 0);
  }
}

TEST(Regions, OnOpenSheetsSeeAllTheirNeighbours) {
  const Part half = Cylinder(10, 10) - Block(40, 20, 10).At(0, 10);
  const Part otherHalf = Cylinder(10, 10) - Block(40, 20, 10).At(0, -10);
  MOD_BODY sheet = OpenSheet(Block(60, 60, 10) - half - otherHalf, {{20, 20, 0}, {0, 5, -5}, {0, -5, -5}});
  MODENT_LIST all;
  sheet.all_faces(all);
  AFREntList<FRFACE> walls, top;
  for (const MOD_FACE face : ListOf<FRFACE>(all)) (face.is_planar() ? top : walls).Append(face);
  ASSERT_EQ(walls.Count(), 2);

  AFREntList<FRFACE> aroundBoth, aroundOne;
  // The lower rim has no face beyond it, which makes the result 0, but the list is still filled
  // with what lies around the upper rim.
  EXPECT_EQ(FRRegion(walls).GetAdjacentFacesAndCoedges(aroundBoth), 0) << "the bore is open below";
  EXPECT_TRUE(HoldSame(aroundBoth, top));
  EXPECT_EQ(LoopSizes(FRRegion(walls)), (std::vector<int>{2, 2}));

  const FRFACE other = walls.Pop();
  FRRegion(walls).GetAdjacentFacesAndCoedges(aroundOne);
  EXPECT_TRUE(aroundOne.Contains(other) && aroundOne.Contains(top[0]) && aroundOne.Count() == 2);
  sheet.delete_body();
}

// Turning about the corner ends at the quadrant that is missing, from whichever side one comes.
TEST(Regions, HaveClosedLoopsAtAnOpenCorner) {
  const std::vector<FRPosition> quadrants = {{5, 5, 0}, {-5, 5, 0}, {-5, -5, 0}, {5, -5, 0}};
  for (int missing = 0; missing < 4; ++missing) {
    std::vector<FRPosition> kept = quadrants;
    kept.erase(kept.begin() + missing);
    MOD_BODY sheet = OpenSheet(Quadrants(), kept);
    // The quadrants are listed in turning order, so the two beside the missing one lie diagonally:
    // for missing = 0 they are 1 and 3. They give two loops of 4 here, not the one of 8 found on
    // the closed solid.
    const std::vector<FRPosition> diagonal = {quadrants[(missing + 1) % 4], quadrants[(missing + 3) % 4]};
    EXPECT_EQ(LoopSizes(FRRegion(FacesAt(sheet, diagonal))), (std::vector<int>{4, 4}));
    sheet.delete_body();
  }
}

TEST(Regions, GrowAndCopy) {
  const MOD_BODY body = Quadrants();
  FRRegion region(FacesAt(body, {{5, 5, 0}}));
  const FRRegion before = region;
  // The face at (5, 5) is in the region already and must not count again. The outline of 20 by 10
  // has 6 edges because its long sides are split at x = 0; the shared edge inside makes 7.
  region.AddFaces(FacesAt(body, {{-5, 5, 0}, {5, 5, 0}}));
  EXPECT_EQ(LoopSizes(region), std::vector<int>{6});
  EXPECT_EQ(region.GetEdges().Count(), 7);
  EXPECT_EQ(LoopSizes(before), std::vector<int>{4});
  EXPECT_FALSE(region.IsNonManifold());

  AFREntList<FRVERTEX> vertices;
  AFREntList<FREDGE> edges;
  FRBoundary loop;
  loop = *region.GetOuterLoops()[0];
  loop = loop;
  loop.GetBoundaryVertices(vertices);
  loop.GetBoundaryEdges(edges);
  EXPECT_EQ(vertices.Count(), 6);
  EXPECT_EQ(edges.Count(), 6);
}

TEST(VolumeFeatures, MeetTheBodyAlongTheirRim) {
  const MOD_BODY body = Block(40, 40, 20) - Block(20, 20, 5) - Drill(4, 20).At(15, 15);
  const struct {
    const char* what;
    std::vector<FRPosition> faces;
    int rim;
  } cases[] = {
      {"pocket", {{0, 0, -5}, {10, 0, -2}, {-10, 0, -2}, {0, 10, -2}, {0, -10, -2}}, 4},
      {"through hole", {{17, 15, -10}}, 2},
  };
  for (const auto& c : cases) {
    const AFREntList<FRFACE> faces = FacesAt(body, c.faces);
    const FRVolumeFeature feature(faces, {}, FRVolumeType::depression);
    const AFREntList<FRCOEDGE> rim = FRFeatureUtil::GetBoundaryCoedges(&feature);
    EXPECT_EQ(rim.Count(), c.rim) << c.what;
    // The rim consists of the sides that belong to the feature's own faces, not of their partners.
    for (const MOD_COEDGE side : rim) EXPECT_TRUE(faces.Contains(side.owner_face())) << c.what;
  }
}

TEST(EdgeRegions, GrowAtBothEndsAndLeaveBranches) {
  // A path along the edges of a block's top and down, given from its middle, then a branch.
  const MOD_BODY body = Block(10, 10, 10);
  AFREntList<FREDGE> edges;
  for (const FRPosition& p : {FRPosition(5, 0, 0), {0, 5, 0}, {-5, 0, 0}, {5, -5, -5}, {5, 5, -5}, {-5, 0, -10}}) {
    edges.Append(EdgeAt(body, p));
  }
  AFRList<FREdgeRegion*> regions;
  // Growth starts at edges[0] and takes edges 1 and 2 at one end and 3 at the other. Edge 4 leaves
  // from the corner where 0 and 1 are joined already, and edge 5 touches none of the others, so
  // both stay alone.
  EXPECT_EQ(FREdgeUtil::CreateEdgeRegions(edges, regions), 1);
  ASSERT_EQ(regions.Count(), 3);
  EXPECT_EQ(regions[0]->Count(), 4);
  EXPECT_EQ((*regions[1])[0], edges[4]);
  EXPECT_EQ((*regions[2])[0], edges[5]);
  FREdgeUtil::DeleteEdgeRegions(regions);
}

}  // namespace
