/*
 * Sorts loose features into clusters by axis and then links the pockets in each. Ownership passes
 * from the caller's list to a waiting list of unique pointers, and from there to a cluster;
 * whatever is still waiting at the end is deleted.
 */
#include "pockets/model/clustering.h"
#include "pockets/model/axis.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace {

/// Features without a cluster yet. Those that never get one go with this.
using Waiting = std::vector<std::unique_ptr<FRMcPocketFeature>>;

Waiting TakeOver(FRMcPocketCluster::Features features) {
  Waiting waiting;
  waiting.reserve(static_cast<std::size_t>(features.Count()));
  FRMcPocketCluster::Features seen;
  for (FRMcPocketFeature* feature : features) {
    // A duplicate is dropped, or two unique pointers would delete the same feature. Nulls stay, so
    // that CreateClusters can stop at them: A, A, null becomes A, null.
    if (!feature || seen.AddUnique(feature)) waiting.emplace_back(feature);
  }
  return waiting;
}

std::unique_ptr<FRMcPocketCluster> ClusterOf(Waiting::iterator first, Waiting::iterator last) {
  double axis[3];
  (*first)->GetAxis(axis);
  auto cluster = std::make_unique<FRMcPocketCluster>(axis);
  for (; first != last; ++first) cluster->GetFeatures().Append(first->release());
  return cluster;
}

bool HasWalls(const FRMcPocketFeature& feature) {
  FRMcPocketFeature::Faces virtualFaces;
  feature.GetVirtualFaces(virtualFaces);
  return feature.GetCreatedShellFaces().Count() > 0 || virtualFaces.Count() > 0;
}

}  // namespace

bool StandsAlone(const FRMcPocketFeature& feature) {
  return HasWalls(feature) || feature.GetCliffFeatureFlag() || feature.GetType() == FRMcFeatureType::Island ||
         feature.GetMillTurnFlatFlag();
}

bool IsBareFloor(const FRMcPocketFeature& feature) {
  return !HasWalls(feature) && !feature.GetOpenSlotWithIslandFlag() && !feature.GetMillTurnFlatFlag();
}

int CreateClusters(const FRMcPocketCluster::Features& features, AFRList<FRMcPocketCluster*>& clusters) {
  Waiting waiting = TakeOver(features);
  while (!waiting.empty()) {
    // Features still waiting are deleted on return; clusters made so far stay in the list, but
    // unlinked.
    if (!waiting.front()) return 0;
    const FRUnitVector direction = AxisOf(*waiting.front());
    // Moves the pockets along the front one's axis ahead, in their old order. Axes X, Z, X give X,
    // X, Z, and rest points at Z.
    const auto rest = std::stable_partition(
        waiting.begin(), waiting.end(), [&](const auto& feature) { return feature && AxisOf(*feature) == direction; });
    const bool isCluster = rest - waiting.begin() > 1 || StandsAlone(*waiting.front());
    if (isCluster) clusters.Append(ClusterOf(waiting.begin(), rest).release());
    // Pockets in a cluster were released before, so only empty pointers go here. A lone feature
    // that can't stand alone is deleted.
    waiting.erase(waiting.begin(), rest);
    if (isCluster && !afr_notify_application(FRMsg::FRMCPOCKET_POST_CHAIN_CREATE, clusters[clusters.Count() - 1]))
      break;
  }
  waiting.clear();
  // Also runs over clusters that the caller's list held before.
  for (FRMcPocketCluster* cluster : clusters) LinkCluster(*cluster);
  return 1;
}
