/*
 * Fills in recognised pockets and measures the result by volume. RemovePockets runs the
 * suppression with a host function registered that either adds up the solids it is handed or
 * refuses the removal. The body and the clusters in RecognisedPockets are changed in place, so
 * volumes from before have to be taken first, and the same object can go through a second round.
 */
#include <gtest/gtest.h>

#include <cstdarg>

#include "tests/pockets/recognised.h"

namespace {

double g_removed;  // volume of what the host was handed

int AddUpSolids(int code, ...) {
  // The arguments depend on the message, so the list is read as a body for this one only.
  if (code != FRMessageCode(FRMsg::FRMCPOCKET_POST_FEAT_SUPPRESS)) return 1;
  va_list data;
  va_start(data, code);
  g_removed += VolumeOf(*static_cast<const MOD_BODY*>(va_arg(data, void*)));
  va_end(data);
  return 1;
}

int RefuseRemoval(int code, ...) {
  // The answer 0 keeps the pocket from being removed.
  return code != FRMessageCode(FRMsg::FRMCPOCKET_PRE_FEAT_SUPPRESS);
}

void RemovePockets(RecognisedPockets& found, FRNotifyFunction host) {
  afr_register_notifications(host, nullptr);
  EXPECT_TRUE(FRMcPocketSuppressAndParameterizeExtrudes(found.body, found.clusters).ok());
  afr_register_notifications(nullptr, nullptr);
}

}  // namespace

TEST(PocketSuppression, FillsThePocketWithAllThatStandsInIt) {
  const Part plate = Plate(20), pocket = plate - Block(40, 30, 8);
  // What the host is handed has to match the gain in volume: 40 x 30 x 8 = 9600 for the plain
  // pocket. In the two slots with blended edges the plate's own edge is rounded or chamfered too,
  // and that shape has to run on across the filled gap.
  const struct {
    const char* what;
    Part part, filled;
  } cases[] = {
      {"plain", pocket, plate},
      {"open to one side", plate - Block(60, 30, 8).At(30, 0), plate},
      {"rounded floor", Fillet(pocket, 3, {{20, 0, -8}, {-20, 0, -8}, {0, 15, -8}, {0, -15, -8}}), plate},
      {"bevelled rim", Chamfer(pocket, 1, {{20, 0, 0}, {-20, 0, 0}, {0, 15, 0}, {0, -15, 0}}), plate},
      {"a slot with a rounded rim all around",
       Fillet(Fillet(plate - Block(20, 60, 8), 2, {{10, 0, 0}, {-10, 0, 0}}), 0.5,
              {{10, 30, -5}, {-10, 30, -5}, {0, 30, -8}}),
       Fillet(plate, 0.5, {{0, 30, 0}})},
      {"a slot whose edges are chamfered",
       Chamfer(plate - Block(20, 60, 8), 0.5,
               {{10, 0, 0}, {-10, 0, 0}, {10, 30, -5}, {-10, 30, -5}, {0, 30, -8}, {30, 30, 0}, {-30, 30, 0}}),
       Chamfer(plate, 0.5, {{0, 30, 0}})},
      {"an island", pocket + Block(10, 10, 5).At(0, 0, -3), plate},
      {"a square hole through a tall island", pocket + Block(10, 10, 12).At(0, 0, 4) - Block(4, 4, 30).At(0, 0, 5),
       plate},
      {"a blind hole in the floor", pocket - Drill(6, 12), plate},
      {"a countersunk hole through the floor", pocket - Drill(6, 20) - Cone(14, 6, 4).At(0, 0, -8), plate},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    RecognisedPockets found(c.part);
    const double before = VolumeOf(found.body);
    // The sum is global and would otherwise carry over from the part before.
    g_removed = 0;
    RemovePockets(found, AddUpSolids);
    EXPECT_NEAR(VolumeOf(found.body), VolumeOf(c.filled), 1e-3);
    EXPECT_NEAR(g_removed, VolumeOf(found.body) - before, 1e-3);
    EXPECT_TRUE(found.body.check());
  }
}

TEST(PocketSuppression, PocketsAroundARemovedOneAreFoundAgain) {
  RecognisedPockets found(Plate(20) - Block(20, 30, 8).At(-30, 0) - Block(20, 20, 8).At(30, 0));
  RemovePockets(found, AddUpSolids);
  ASSERT_EQ(found.Count(), 2);
  FRMcPocketCluster::Features& pockets = found.clusters[0]->GetFeatures();
  // The removed pocket keeps its place in the cluster, with no type. The other one must have its
  // type and four walls on the changed body, as the second round works from them.
  EXPECT_EQ(pockets[0]->GetType(), FRMcFeatureType::None);
  EXPECT_EQ(pockets[1]->GetType(), FRMcFeatureType::Floor);
  EXPECT_EQ(pockets[1]->GetCreatedShellFaces().Count(), 4);

  RemovePockets(found, AddUpSolids);
  EXPECT_NEAR(VolumeOf(found.body), 100 * 60 * 20, 1e-3);
}

TEST(PocketSuppression, PocketsThatTheHostKeepsLeaveTheirCluster) {
  RecognisedPockets found(Plate(20) - Block(40, 30, 8) - Block(20, 10, 14));
  const double volume = VolumeOf(found.body);
  RemovePockets(found, RefuseRemoval);
  EXPECT_EQ(found.clusters.Count(), 0);
  // Compared without a tolerance, since a refused removal leaves the body as it was.
  EXPECT_EQ(VolumeOf(found.body), volume);
}

TEST(PocketSuppression, NeverTakesMaterialAway) {
  // A corner is cut out below slanted faces, which would run on inwards.
  const Part left = Block(200, 200, 200).Facing(1, 0, -1).At(30, 0, -15);
  const Part behind = Block(200, 200, 200).Facing(0, 1, -1).At(0, 15, -15);
  RecognisedPockets found(Plate(20) - (Block(40, 30, 20).At(50, 30) - left - behind));
  const double volume = VolumeOf(found.body);
  RemovePockets(found, AddUpSolids);
  // Filling less, or nothing, would pass; losing volume wouldn't.
  EXPECT_GE(VolumeOf(found.body), volume);
}
