/*
 * Groups hand-made pockets into clusters by direction and checks what remains when that is
 * refused, meets a null entry or a pocket is removed. Pocket marks its walls as owned, Clustered
 * runs CreateClusters and keeps the clusters until its scope ends, and OwningPocket then shows
 * whether a pocket left marks behind. The session has to be there before the first pocket is made.
 */
#include <gtest/gtest.h>

#include "pockets/model/attributes.h"
#include "pockets/model/clustering.h"
#include "tests/pockets/parts.h"

namespace {

using Features = FRMcPocketCluster::Features;

// Marks come last because setting a new list of walls takes off the marks a feature has made.
FRMcPocketFeature* Pocket(int id, const FRVector& axis, const AFREntList<FRFACE>& walls) {
  auto* feature = new FRMcPocketFeature;
  feature->SetFeatureID(id);
  double direction[3];
  axis.get(direction);
  feature->SetAxis(direction);
  feature->SetCreatedShellFaces(walls);
  TagFeatureFaces(feature);
  return feature;
}

std::vector<int> IdsOf(FRMcPocketCluster* cluster) {
  std::vector<int> ids;
  for (const FRMcPocketFeature* feature : cluster->GetFeatures()) ids.push_back(feature->GetFeatureID());
  return ids;
}

/// What becomes of features, as long as a test runs.
struct Clustered {
  explicit Clustered(std::initializer_list<FRMcPocketFeature*> pockets) {
    Features features;
    for (FRMcPocketFeature* pocket : pockets) features.Append(pocket);
    answer = CreateClusters(features, clusters);
  }
  ~Clustered() { FRMcPocketDeleteClusters(clusters); }

  AFRList<FRMcPocketCluster*> clusters;
  int answer;
};

// Zero refuses; it is returned just for the message sent after a cluster is made, and other
// messages get 1.
int RefuseClusters(int code, ...) {
  return code != FRMessageCode(FRMsg::FRMCPOCKET_POST_CHAIN_CREATE);
}

}  // namespace

TEST(PocketClusters, OneForEachDirection) {
  const PocketSession session;
  const MOD_BODY body = Plate(20);
  const auto side = [&](double x) { return FacesAt(body, {{x, 0, -10}}); };
  // Length does not matter for grouping, but sign does: 1 and 3 go together, 2 stands alone.
  // Pocket 3 has no walls either, yet it may join the cluster that 1 has opened.
  const Clustered found({Pocket(1, {0, 0, 2}, side(50)), Pocket(2, {0, 0, -1}, side(-50)), Pocket(3, {0, 0, 1}, {}),
                         Pocket(4, {1, 0, 0}, {})});
  ASSERT_EQ(found.clusters.Count(), 2);  // without walls, the last one is no pocket
  EXPECT_EQ(IdsOf(found.clusters[0]), (std::vector{1, 3}));
  EXPECT_EQ(IdsOf(found.clusters[1]), std::vector{2});
  double axis[3];
  found.clusters[0]->GetAxis(axis);
  // The cluster keeps the axis of its first pocket at its full length, not as a unit vector.
  EXPECT_EQ(axis[2], 2);
}

TEST(PocketClusters, NothingIsLeftOfPocketsWithoutCluster) {
  const PocketSession session;
  const MOD_BODY body = Plate(20);
  const AFREntList<FRFACE> left = FacesAt(body, {{-50, 0, -10}}), right = FacesAt(body, {{50, 0, -10}});
  {
    // The refusal comes after the first cluster exists, so that one stays and its wall remains
    // owned, while the second pocket loses its mark. The answer is still 1.
    afr_register_notifications(RefuseClusters, nullptr);
    const Clustered stopped({Pocket(1, {0, 0, 1}, left), Pocket(2, {1, 0, 0}, right)});
    // Taken off at once, or it would also stop the clusters made further down.
    afr_register_notifications(nullptr, nullptr);
    EXPECT_EQ(stopped.clusters.Count(), 1);
    EXPECT_EQ(stopped.answer, 1);
    EXPECT_TRUE(OwningPocket(left[0]));
    EXPECT_FALSE(OwningPocket(right[0]));
  }
  // A null entry ends the work with answer 0: the cluster before it is kept, the pocket behind it
  // is not.
  const Clustered broken({Pocket(1, {0, 0, 1}, left), nullptr, Pocket(2, {1, 0, 0}, right)});
  EXPECT_EQ(broken.clusters.Count(), 1);
  EXPECT_EQ(broken.answer, 0);
  EXPECT_FALSE(OwningPocket(right[0]));
}

TEST(PocketClusters, RemovedPocketsLeaveTheirRelatives) {
  FRMcPocketFeature parent, child;
  auto* middle = new FRMcPocketFeature;
  parent.AddChildFeature(middle);
  middle->AddParentFeature(&parent);
  middle->AddChildFeature(&child);
  child.AddParentFeature(middle);
  // The cluster is a new, empty one, so the links to parent and child are cut even for a feature
  // it never held.
  FRMcPocketCluster().RemoveFeature(middle);
  EXPECT_EQ(parent.GetChildFeatures().Count() + child.GetParentFeatures().Count(), 0);
}
