#include "cfl/chains/chaining.h"

// Regroups chains for a host that makes the blends anew: chains of one radius together,
// and chains that meet at a corner together or apart by how they meet there.

namespace {

AFRList<CflChain*> Roots(const AFRList<CflChain*>& chains) {
  AFRList<CflChain*> roots;
  for (CflChain* chain : chains)
    if (chain && chain->GetRootChain() == chain) roots.Append(chain);
  return roots;
}

bool IsRoot(CflChain* chain) {
  return chain && chain->GetRootChain() == chain;
}

void MergeSameRadiusChains(AFRList<CflChain*>& chains) {
  std::vector<double> radii;
  for (const CflChain* chain : chains) radii.push_back(GetChainRadius(chain));
  for (int i = 0; i < chains.Count(); ++i) {
    CflChain* group = chains[i];
    if (!IsRoot(group)) continue;
    for (int j = i + 1; j < chains.Count(); ++j) {
      CflChain* other = chains[j];
      const bool sameRadius = HaveOneRadius(radii[static_cast<std::size_t>(i)], radii[static_cast<std::size_t>(j)]);
      if (!sameRadius || !IsRoot(other)) continue;
      // Asked of the other chain, which stays small while the group grows.
      if (other->GetChildChainsRecursive().Contains(group) || other->GetParentChainsRecursive().Contains(group))
        continue;
      group->AddChain(other);
    }
  }
  chains = Roots(chains);
}

/// The sharp edges that the features stand for, and the features that stand for each. On an
/// edge that several features share, the first one counts.
class SharpEdges {
 public:
  explicit SharpEdges(const AFRList<CflChain*>& chains) {
    AFRList<CflFeature*> features;
    for (const CflChain* chain : chains)
      if (chain) features.AddUniqueList(chain->GetFeatures());
    for (CflFeature* feature : features)
      if (feature) Add(feature);
  }

  const MODENT_LIST& Vertices() const { return m_vertices; }

  AFRList<CflFeature*> FeaturesAt(const MOD_VERTEX& vertex) const {
    MODENT_LIST edges;
    vertex.all_edges(edges);
    AFRList<CflFeature*> features;
    for (const MOD_EDGE edge : edges)
      if (CflFeature* const* feature = m_featureOf.Find(edge)) features.AddUnique(*feature);
    return features;
  }

 private:
  void Add(CflFeature* feature) {
    for (const FREDGE& edge : feature->GetTreeData()->GetEdgeList()) {
      if (!edge.data()) continue;
      if (!m_featureOf.Find(edge)) m_featureOf[edge] = feature;
      m_vertices.add(MOD_EDGE(edge).start_vertex());
      m_vertices.add(MOD_EDGE(edge).end_vertex());
    }
  }

  FRMap<FREDGE, CflFeature*> m_featureOf;
  MODENT_LIST m_vertices;
};

/// Puts the leaf chain into a group of its own.
void Isolate(CflLeafChain* leaf, AFRList<CflChain*>& chains) {
  leaf->GetRootChain()->RemoveChain(leaf);
  auto* group = new CflChain;
  group->AddChain(leaf);
  chains.Remove(leaf);
  chains.Append(group);
}

void MoveTo(CflChain* root, CflLeafChain* leaf) {
  leaf->GetRootChain()->RemoveChain(leaf);
  root->AddChain(leaf);
}

/// Three chains that mitre at one vertex can only be made one after the other.
void SplitMitterCorner(const AFRList<CflFeature*>& features, AFRList<CflChain*>& chains) {
  for (const CflFeature* feature : features) {
    if (!feature->GetChain()) continue;
    AFRList<CflLeafChain*> leaves;
    leaves.Append(feature->GetChain());
    for (CflFeature* mitter : feature->GetMitterFeatures())
      if (mitter && mitter->GetChain() && features.Contains(mitter)) leaves.AddUnique(mitter->GetChain());
    if (leaves.Count() >= 3) Isolate(feature->GetChain(), chains);
  }
}

bool HasCrossPair(const AFRList<CflLeafChain*>& leaves) {
  for (int i = 0; i < leaves.Count(); ++i) {
    const AFRList<CflLeafChain*> cross = leaves[i]->GetCrossLeaves();
    for (int j = i + 1; j < leaves.Count(); ++j)
      if (cross.Contains(leaves[j])) return true;
  }
  return false;
}

/// All into the group that has the most leaf chains, the first listed winning a tie.
void Join(const AFRList<CflLeafChain*>& leaves) {
  CflChain* largest = nullptr;
  for (CflLeafChain* leaf : leaves) {
    CflChain* root = leaf->GetRootChain();
    if (!largest || root->GetLeafChains().Count() > largest->GetLeafChains().Count()) largest = root;
  }
  for (CflLeafChain* leaf : leaves)
    if (leaf->GetRootChain() != largest) MoveTo(largest, leaf);
}

/// Mitter neighbours into one group; what only passes by out of it.
void SortOutMitters(const AFRList<CflLeafChain*>& leaves, AFRList<CflChain*>& chains) {
  for (int i = 0; i < leaves.Count(); ++i) {
    CflLeafChain* leaf = leaves[i];
    const AFRList<CflLeafChain*> mitters = leaf->GetMitterLeaves();
    for (int j = i + 1; j < leaves.Count(); ++j) {
      const bool together = leaves[j]->GetRootChain() == leaf->GetRootChain();
      if (mitters.Contains(leaves[j])) {
        if (!together) MoveTo(leaf->GetRootChain(), leaves[j]);
      } else if (together) {
        Isolate(leaf, chains);
        break;
      }
    }
  }
}

void SortOutCrowdedVertex(const MOD_VERTEX& vertex, const SharpEdges& sharpEdges, AFRList<CflChain*>& chains) {
  MODENT_LIST edges;
  if (vertex.all_edges(edges) < 4) return;
  AFRList<CflLeafChain*> leaves;
  for (const CflFeature* feature : sharpEdges.FeaturesAt(vertex))
    if (feature->GetChain()) leaves.AddUnique(feature->GetChain());
  if (leaves.Count() < 2) return;
  if (HasCrossPair(leaves))
    Join(leaves);
  else
    SortOutMitters(leaves, chains);
}

void MergeUnstableRadiusChains(AFRList<CflChain*>& chains) {
  const SharpEdges sharpEdges(chains);
  const MODENT_LIST& vertices = sharpEdges.Vertices();
  for (const MOD_VERTEX vertex : vertices) SplitMitterCorner(sharpEdges.FeaturesAt(vertex), chains);
  for (const MOD_VERTEX vertex : vertices) SortOutCrowdedVertex(vertex, sharpEdges, chains);
}

}  // namespace

void MergeChainsForRecreation(const CflMergeChainControls& controls, AFRList<CflChain*>& chains) {
  if (controls.GetMergeSameRadius()) MergeSameRadiusChains(chains);
  if (controls.GetMergeUnstableRadius()) MergeUnstableRadiusChains(chains);
  SortChainsByDegree(chains);
  SetChainPicks(chains);
  FlattenChainList(chains);
}
