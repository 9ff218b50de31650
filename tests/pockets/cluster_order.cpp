/*
 * Checks three jobs around clustering on small hand-made input: sorting pockets by depth, pruning
 * pockets out of clusters, and carrying walls or neighbouring faces over to a selection. The first
 * two need no recognition, since PocketDownTo makes features with just an axis, a bottom point and
 * an id. The others work on the edges and faces of a plate.
 */
#include <gtest/gtest.h>

#include "pockets/model/clustering.h"
#include "pockets/pool/pocket_util.h"
#include "tests/pockets/parts.h"

namespace {

// The caller owns the new feature. The id also shifts the bottom point by 10 along x, so pockets
// of equal depth still end at different points.
FRMcPocketFeature* PocketDownTo(double depth, int id) {
  auto* pocket = new FRMcPocketFeature;
  const double axis[] = {0, 0, -1}, bottom[] = {10.0 * id, 0, -depth};
  pocket->SetAxis(axis);
  pocket->SetBottomAxialPoint(bottom);
  pocket->SetFeatureID(id);
  return pocket;
}

}  // namespace

TEST(PocketClusters, AreOrderedFromTheDeepestPocketUp) {
  AFRList<FRMcPocketFeature*> pockets;
  // Ids 4 and 2 share the depth 5 and go in with 4 first; they must come out as 2, 4, so the order
  // of insertion does not settle the tie.
  for (const auto& [depth, id] : {std::pair(5, 4), std::pair(8, 3), std::pair(5, 2), std::pair(20, 1)})
    pockets.Append(PocketDownTo(depth, id));
  pockets.Sort(CompareFeaturesByDepth);
  std::vector<int> ids;
  for (const FRMcPocketFeature* pocket : pockets) ids.push_back(pocket->GetFeatureID());
  EXPECT_EQ(ids, (std::vector<int>{1, 3, 2, 4}));
  for (FRMcPocketFeature* pocket : pockets) delete pocket;
}

TEST(PocketClusters, LoseWhatRestsOnNothing) {
  const PocketSession session;
  const MOD_BODY body = Plate(20);
  const AFREntList<FRFACE> top = FacesAt(body, {{0, 0, 0}});
  const struct {
    // The first four are what the pocket is given, the last is whether it survives. Support alone
    // keeps a pocket, but not with a through flag of 1, while 2 does no harm; an island or a
    // mill-turn flat keeps one without support.
    int isSupported, runsThrough, hasIsland, isFlat, stays;
  } cases[] = {{0, 0, 0, 0, 0}, {1, 0, 0, 0, 1}, {1, 1, 0, 0, 0}, {1, 2, 0, 0, 1}, {0, 0, 1, 0, 1}, {0, 1, 0, 1, 1}};
  auto* cluster = new FRMcPocketCluster;
  AFRList<int> staying;
  for (const auto& c : cases) {
    // Counting before the append gives ids 1 to 6 in the order of the cases; 2, 4, 5 and 6 should
    // stay.
    FRMcPocketFeature* pocket = PocketDownTo(5, cluster->GetFeatures().Count() + 1);
    if (c.isSupported) pocket->SetSharedEndFaces2(top);
    pocket->SetMultiThruFlag(c.runsThrough);
    pocket->SetOpenSlotWithIslandFlag(c.hasIsland);
    pocket->SetMillTurnFlatFlag(c.isFlat);
    cluster->GetFeatures().Append(pocket);
    if (c.stays) staying.Append(pocket->GetFeatureID());
  }
  AFRList<FRMcPocketCluster*> clusters;
  clusters.Append(cluster);
  McPocketUtil().PruneClusters(clusters);
  // The loop below indexes both lists, so their lengths must agree first.
  ASSERT_EQ(cluster->GetFeatures().Count(), staying.Count());
  for (int i = 0; i < staying.Count(); ++i) EXPECT_EQ(cluster->GetFeatures()[i]->GetFeatureID(), staying[i]);
  FRMcPocketDeleteClusters(clusters);
}

TEST(PocketOutlines, AreFoundAgainAfterAMove) {
  const MOD_BODY outline = Plate(20), moved = Plate(20).At(0, 0, 7);
  MODENT_LIST edges, candidates;
  FaceAt(outline, {0, 0, 0}).all_edges(edges);
  FaceAt(moved, {0, 0, 7}).all_edges(candidates);
  FRMap<FREDGE, FRFACE> walls, found;
  // Ten below the middle of a top edge is half the height of the wall under it, clear of other
  // faces.
  for (const MOD_EDGE edge : edges) walls[edge] = FaceAt(outline, edge.mid_pos() - FRVector(0, 0, 10));
  McPocketUtil().MatchProfileEdges(edges, candidates, walls, found, FRZAxis);
  // Matched edges are taken out of the candidates, so an empty list means that each found its
  // partner.
  EXPECT_EQ(candidates.num_ents(), 0);
  EXPECT_EQ(found[EdgeAt(moved, {50, 0, 7})], FaceAt(outline, {50, 0, -10}));
  EXPECT_EQ(found[EdgeAt(moved, {0, 30, 7})], FaceAt(outline, {0, 30, -10}));
}

TEST(LocalPockets, AreReadWithTheBlendsBesideThePickedFaces) {
  const MOD_BODY body = Fillet(Plate(20), 2, {{50, 0, 0}});
  MODENT_LIST all;
  body.all_faces(all);
  AFREntList<FRFACE> near;
  McPocketUtil().CollectLocalFaces(all, FacesAt(body, {{50, 0, -10}}), near);
  // The body has seven faces, six of the plate and the blend. The picked one comes first, and the
  // wall on the far side stays out.
  EXPECT_EQ(near.Count(), 5);
  EXPECT_EQ(near[0], FaceAt(body, {50, 0, -10}));
  EXPECT_TRUE(near.Contains(FaceAt(body, {50, 0, 0})));
  EXPECT_FALSE(near.Contains(FaceAt(body, {-50, 0, -10})));
}
