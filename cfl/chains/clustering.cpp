/*
 * Gathers chains into clusters by growing one from each chain not yet marked, following its
 * features to further chains. The mark is an attribute on the chain, reset at the start of a run
 * and set on every member, so that a member doesn't seed another cluster. Members are sorted by
 * degree before they join, and the finished clusters can be sorted in the same way.
 */
#include "cfl/chains/chaining.h"
#include "cfl/chains/degree_order.h"

// Clusters of chains that depend on one another through what they lean on.

namespace {

constexpr char kIsClustered[] = "Is_Clustered";

bool IsAnalyticSide(CflCoedgeType support, const AFREntList<FRCOEDGE>& springs) {
  if (support == CflCoedgeType::Support2 || support == CflCoedgeType::Support5) return true;
  // Only the first coedge is looked at, so springs must not be empty. IsAnalyticConnection() makes
  // sure of that by returning early when either side has none.
  return support == CflCoedgeType::Support1 &&
         MOD_COEDGE(springs[0]).edge().analytic_type() != mil_curve_type::notAnalytic;
}

/// Both sides lean on their supports along exact curves, so the feature can be made anew
/// without its parents.
bool IsAnalyticConnection(const CflFeature* feature) {
  const CflFeatureData* topology = feature->GetFeatureData();
  if (!topology) return false;
  const AFREntList<FRCOEDGE>&springs1 = topology->GetSpringCoedges1(), &springs2 = topology->GetSpringCoedges2();
  if (springs1.Count() == 0 || springs2.Count() == 0) return true;
  return IsAnalyticSide(topology->GetSupportCoedgeType1(), springs1) &&
         IsAnalyticSide(topology->GetSupportCoedgeType2(), springs2);
}

bool LeansOnBlendEnd(const CflFeatureData* topology) {
  return topology->GetSupportCoedgeType1() == CflCoedgeType::Support4 ||
         topology->GetSupportCoedgeType2() == CflCoedgeType::Support4;
}

void AddDependencies(const CflFeature* feature, bool skipAnalytic, AFRList<CflChain*>& members) {
  const bool needsAllParents = LeansOnBlendEnd(feature->GetFeatureData());
  for (const CflFeature* parent : feature->GetParentFeatures()) {
    if (!parent || !parent->GetChain()) continue;
    // Without skipAnalytic a parent joins only when the feature has a Support4 side. With it, a
    // parent whose own connection isn't analytic joins as well.
    if (needsAllParents || (skipAnalytic && !IsAnalyticConnection(parent)))
      members.AddUnique(parent->GetChain()->GetRootChain());
  }
  if (!skipAnalytic || IsAnalyticConnection(feature)) return;
  for (const CflFeature* child : feature->GetChildFeatures())
    if (child && child->GetChain()) members.AddUniqueList(child->GetChain()->GetChildChains());
}

AFRList<CflChain*> GrowCluster(CflChain* seed, bool skipAnalytic) {
  AFRList<CflChain*> members;
  members.Append(seed);
  // New members land at the end of the list being walked, so their dependencies are followed in
  // turn. The walk ends because a chain is added only once.
  for (int i = 0; i < members.Count(); ++i)
    for (const CflFeature* feature : members[i]->GetFeatures())
      if (feature && feature->GetFeatureData()) AddDependencies(feature, skipAnalytic, members);
  return members;
}

bool IsClustered(CflChain* chain) {
  int clustered = 0;
  chain->GetAttrib()->GetValue(kIsClustered, clustered);
  return clustered == 1;
}

}  // namespace

void ClusterChains(const CflClusterControls& controls, const AFRList<CflChain*>& chains,
                   AFRList<CflCluster*>& clusters) {
  for (CflChain* chain : chains)
    if (chain) chain->GetAttrib()->AddValue(kIsClustered, 0);
  int id = 0;
  for (CflChain* chain : chains) {
    if (!chain || IsClustered(chain)) continue;
    AFRList<CflChain*> members = GrowCluster(chain, controls.GetSkipAnalyticConnectionsFlag() != 0);
    SortChainsByDegree(members);
    auto* cluster = new CflCluster;
    // Ids count from 0 in the order the clusters are made; sorting the clusters later doesn't
    // renumber them.
    cluster->SetId(id++);
    for (CflChain* member : members) {
      member->GetAttrib()->AddValue(kIsClustered, 1);
      cluster->AddChain(member);
    }
    clusters.Append(cluster);
  }
}

void SortClustersByDegree(AFRList<CflCluster*>& clusters) {
  // Cluster relations are read through the pointers that CflCluster::AddChain() sets, so the
  // clusters have to be filled before they are sorted.
  OrderByDegree(clusters, &CflCluster::GetChildClusters, &CflCluster::GetParentClusters);
}
