#include <cmath>
#include <unordered_map>
#include <unordered_set>

#include "cfl/chains/chaining.h"
#include "cfl/chains/degree_order.h"

void SortChainsByDegree(AFRList<CflChain*>& chains) {
  OrderByDegree(chains, &CflChain::GetChildChains, &CflChain::GetParentChains);
}

double GetChainRadius(const CflChain* chain) {
  if (!chain) return 0.0;
  for (const CflFeature* feature : chain->GetFeatures()) {
    const CflGeom* geometry = feature ? feature->GetGeom() : nullptr;
    if (geometry && geometry->GetType() == CflGeomType::ConstEdgeFillet)
      return static_cast<const CflConstEdgeFillet*>(geometry)->GetRadius();
  }
  return 0.0;
}

bool HaveOneRadius(double a, double b) {
  return a != 0.0 && b != 0.0 && std::abs(a - b) <= CflGlobals::GetZeroTol();
}

namespace {

bool IsCrowded(const MOD_VERTEX& vertex) {
  MODENT_LIST edges;
  return vertex.all_edges(edges) > 3;
}

/// A mitred edge between the chains ends where more than three edges meet.
bool HasMitterCornerWith(const CflChain* chain, const CflChain* other) {
  const AFREntList<FRFACE> faces = other->GetFeatureFaces();
  for (const CflFeature* feature : chain->GetFeatures()) {
    if (!feature || !feature->GetFeatureData()) continue;
    for (const FRCOEDGE& mitter : feature->GetFeatureData()->GetMitterCoedges()) {
      const MOD_COEDGE coedge(mitter);
      if (!faces.Contains(coedge.owner_face_partner())) continue;
      if (IsCrowded(coedge.edge().start_vertex()) || IsCrowded(coedge.edge().end_vertex())) return true;
    }
  }
  return false;
}

/// The chains that are connected to the first one, directly or through others.
AFRList<CflChain*> ConnectedChains(CflChain* first, bool atVertexBlends, bool atMitters) {
  AFRList<CflChain*> group;
  group.Append(first);
  for (int i = 0; i < group.Count(); ++i) {
    CflChain* chain = group[i];
    if (atVertexBlends) group.AddUniqueList(chain->GetCrossChains());
    if (!atMitters) continue;
    for (CflChain* mitter : chain->GetMitterChains())
      if (mitter &&
          (HasMitterCornerWith(chain, mitter) || HaveOneRadius(GetChainRadius(first), GetChainRadius(mitter))))
        group.AddUnique(mitter);
  }
  return group;
}

}  // namespace

// A chain that an earlier group took answers queries as that group, so a later group takes
// the earlier one in whole. The nesting is flattened at the end of the chaining.
void MergeConnectedChains(AFRList<CflChain*>& chains, bool atVertexBlends, bool atMitters) {
  SortChainsByDegree(chains);
  std::unordered_set<const CflChain*> merged;
  AFRList<CflChain*> groups;
  for (CflChain* chain : chains) {
    if (!chain || merged.count(chain)) continue;
    auto* group = new CflChain;
    for (CflChain* member : ConnectedChains(chain, atVertexBlends, atMitters)) {
      merged.insert(member);
      group->AddChain(member);
    }
    groups.Append(group);
  }
  chains = groups;
}

namespace {

using Positions = std::unordered_map<const CflChain*, int>;

/// Children of the feature stand in a group that comes later although it depends on the
/// feature's own: only a cycle of groups can do that.
bool ClosesCycle(const CflFeature* feature, int position, const Positions& positions) {
  CflChain* root = feature->GetChain()->GetRootChain();
  for (const CflFeature* child : feature->GetChildFeatures()) {
    if (!child || !child->GetChain()) continue;
    CflChain* childRoot = child->GetChain()->GetRootChain();
    const auto place = positions.find(childRoot);
    if (place == positions.end() || place->second <= position) continue;
    if (childRoot->GetChildChainsRecursive().Contains(root)) return true;
  }
  return false;
}

}  // namespace

void SplitCyclicLeafChains(AFRList<CflChain*>& chains) {
  SortChainsByDegree(chains);
  Positions positions;
  for (int i = 0; i < chains.Count(); ++i) positions.emplace(chains[i], i);

  AFRList<CflChain*> result = chains;
  bool changed = false;
  for (int i = 0; i < chains.Count(); ++i) {
    for (const CflFeature* feature : chains[i]->GetFeatures()) {
      if (!feature || !feature->GetChain() || !ClosesCycle(feature, i, positions)) continue;
      CflLeafChain* leaf = feature->GetChain();
      leaf->GetRootChain()->RemoveChain(leaf);
      auto* own = new CflChain;
      own->AddChain(leaf);
      result.Append(own);
      changed = true;
    }
  }
  if (!changed) return;
  SortChainsByDegree(result);
  chains = result;
}
