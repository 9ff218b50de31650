/*
 * Drives McPocketProfileBuilder on clusters that the tests put together themselves, from floors in
 * a chosen order or field by field. Host listens to the notifications, counts them and can refuse
 * one to end the work early. Each test keeps a session open, lets BuildProfiles work on the
 * clusters, reads areas, faces or counts from the pockets and has the clusters deleted at the end.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "pockets/profile/profile_builder.h"
#include "tests/pockets/parts.h"

namespace {

using Clusters = AFRList<FRMcPocketCluster*>;

const Part kDivided = Plate(20) - Block(40, 30, 8) + Block(4, 30, 3).At(0, 0, -5) - Block(20, 10, 5).At(35, 20);
const FRPosition kLeft(-10, 0, -8), kRight(10, 0, -8), kRib(0, 0, -5), kApart(35, 20, -5);

/// The pockets above these floors.
FRMcPocketCluster* ClusterOf(const MOD_BODY& body, std::initializer_list<FRPosition> floors) {
  const double down[] = {0, 0, -1};
  auto* const cluster = new FRMcPocketCluster(down);
  // Pockets are appended floor by floor, and the tests count on that order when they read them by
  // place. The caller has to delete the cluster.
  for (const FRFACE& floor : FacesAt(body, floors)) FRMcPocketRecognizePocketsFromFace(floor, cluster->GetFeatures());
  return cluster;
}

/// Hears of the work on outlines, and ends it where it is told to.
struct Host {
  explicit Host(FRMsg stopAt) : stop(FRMessageCode(stopAt)) {
    // Set before the registration, since Hear reaches the host through it; only one host can
    // listen at a time.
    hearing = this;
    afr_register_notifications(Hear, nullptr);
  }
  ~Host() { afr_register_notifications(nullptr, nullptr); }
  int Heard(FRMsg message) const {
    return static_cast<int>(std::count(heard.begin(), heard.end(), FRMessageCode(message)));
  }

  static int Hear(int code, ...) {
    hearing->heard.push_back(code);
    // The answer 0 is what ends the work.
    return code != hearing->stop;
  }
  static inline Host* hearing = nullptr;
  const int stop;
  std::vector<int> heard;
};

double AreaOf(const FRMcPocketFeature* pocket) {
  const MOD_BODY outline = pocket->GetProfileSheetBody();
  // A pocket without an outline, as after an early stop, counts as 0.
  return outline.isNULL() ? 0 : outline.face().area(1e-6);
}

}  // namespace

TEST(PocketProfileBuilder, TheHostEndsTheWorkOnOneClusterOnly) {
  // Left and right are the cells beside the rib, 18 x 30 = 540 each. The pocket above the rib
  // starts with the rib's own top, 4 x 30 = 120, and reaches 40 x 30 = 1200 only in the row where
  // no message is refused. A stop at the first local outline ends each cluster after one, so two
  // are heard: the left cell's and that of the pocket apart.
  const struct {
    FRMsg stop;
    int local, sheet, final;
    double left, right, rib;
  } cases[] = {
      {FRMsg::FRMCPOCKET_PRE_FEAT_SUPPRESS, 4, 1, 3, 540, 540, 1200},  // doesn't come
      {FRMsg::FRMCPOCKET_LOCAL_PROFILE_DONE, 2, 0, 0, 540, 0, 0},
      {FRMsg::FRMCPOCKET_SHEET_MODEL_DONE, 4, 1, 0, 540, 540, 120},
      {FRMsg::FRMCPOCKET_FINAL_PROFILE_DONE, 4, 1, 3, 540, 540, 120},
  };
  const PocketSession session;
  for (const auto& c : cases) {
    SCOPED_TRACE(FRMessageCode(c.stop));
    const MOD_BODY body = kDivided;
    Clusters clusters;
    // The empty place has to be passed over, and the last cluster gets its outline even when the
    // work on the first is ended.
    clusters.Append(ClusterOf(body, {kLeft, kRight, kRib})).Append(nullptr).Append(ClusterOf(body, {kApart}));
    const Host host(c.stop);
    EXPECT_EQ(McPocketProfileBuilder({}).BuildProfiles(body, clusters), 1);
    EXPECT_EQ(host.Heard(FRMsg::FRMCPOCKET_LOCAL_PROFILE_DONE), c.local);
    EXPECT_EQ(host.Heard(FRMsg::FRMCPOCKET_SHEET_MODEL_DONE), c.sheet);
    EXPECT_EQ(host.Heard(FRMsg::FRMCPOCKET_FINAL_PROFILE_DONE), c.final);

    const FRMcPocketCluster::Features& pockets = clusters[0]->GetFeatures();
    ASSERT_EQ(pockets.Count(), 3);
    EXPECT_NEAR(AreaOf(pockets[0]), c.left, 1e-3);
    EXPECT_NEAR(AreaOf(pockets[1]), c.right, 1e-3);
    EXPECT_NEAR(AreaOf(pockets[2]), c.rib, 1e-3);
    EXPECT_NEAR(AreaOf(clusters[2]->GetFeatures()[0]), 200, 1e-3);
    FRMcPocketDeleteClusters(clusters);
  }
}

TEST(PocketProfileBuilder, PocketsRestOnTheOneTheyAreCutInto) {
  const PocketSession session;
  const MOD_BODY body = kDivided;
  Clusters clusters;
  clusters.Append(ClusterOf(body, {kLeft, kRight, kRib}));
  McPocketProfileBuilder({}).BuildProfiles(body, clusters);

  const FRMcPocketCluster::Features& pockets = clusters[0]->GetFeatures();
  for (const int cell : {0, 1}) {
    // Each cell ends at the level of the rib's top, where the pocket above begins.
    ASSERT_EQ(pockets[cell]->GetSharedEndFaces2().Count(), 1);
    EXPECT_EQ(pockets[cell]->GetSharedEndFaces2()[0], FRFACE(FaceAt(body, kRib)));
    EXPECT_EQ(pockets[cell]->GetCreatedShellFaces().Count(), 1) << "the side of the rib";
    EXPECT_EQ(pockets[cell]->GetVirtualShellFaces().Count(), 3) << "walls that reach higher";
  }
  // Its outline was widened from the rib's top to the walls around both cells.
  EXPECT_EQ(pockets[2]->GetFeatureExtendedFlag(), 1);
  EXPECT_EQ(pockets[2]->GetCreatedShellFaces().Count(), 4);
  FRMcPocketDeleteClusters(clusters);
}

TEST(PocketProfileBuilder, OneWallAllAroundAPassageIsOutlinedByItsRim) {
  const PocketSession session;
  const MOD_BODY body = Plate(20) - Drill(20, 20);
  const double down[] = {0, 0, -1};
  // Filled in by hand with a single cylindrical wall. The rim of that wall, of radius 10, is the
  // whole outline, so the area is 100 * pi and the map holds one edge.
  auto* const passage = new FRMcPocketFeature;
  passage->SetType(FRMcFeatureType::Through);
  passage->SetAxis(down);
  passage->SetOrderedShellFaces(FacesAt(body, {{10, 0, -10}}));
  passage->SetSharedEndFaces2(FacesAt(body, {{40, 20, 0}}));
  Clusters clusters;
  clusters.Append(new FRMcPocketCluster(down));
  clusters[0]->GetFeatures().Append(passage);
  McPocketProfileBuilder({}).BuildProfiles(body, clusters);
  EXPECT_NEAR(AreaOf(passage), 100 * FR_PI, 1e-3);
  EXPECT_EQ(passage->GetEdgeFaceMap().Count(), 1);
  FRMcPocketDeleteClusters(clusters);
}

TEST(PocketProfileBuilder, PrunesUnlessThereIsNoBody) {
  const PocketSession session;
  const MOD_BODY body = kDivided;
  Clusters clusters;
  clusters.Append(ClusterOf(body, {kLeft}));
  // Without an end face the pocket is one to be pruned. The call without a body comes first, since
  // it must leave the pocket for the second call to remove.
  clusters[0]->GetFeatures()[0]->SetSharedEndFaces2({});
  McPocketProfileBuilder builder({});
  EXPECT_EQ(builder.BuildProfiles(FRBODY(), clusters), 0);
  EXPECT_EQ(clusters[0]->GetFeatures().Count(), 1);
  EXPECT_EQ(builder.BuildProfiles(body, clusters), 1);
  EXPECT_EQ(clusters[0]->GetFeatures().Count(), 0);
  FRMcPocketDeleteClusters(clusters);
}
