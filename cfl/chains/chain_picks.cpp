#include "cfl/cache/tangent_continuation.h"
#include "cfl/chains/chaining.h"

// Which leaf chains a host can make anew on their own. A chain loses its pick when it
// mitres with one that is made later, or when the sharp edge at one of its ends runs on
// smoothly onto a face that the chain doesn't lean on.

namespace {

AFRList<CflFeature*> Neighbours(const CflFeature* feature) {
  AFRList<CflFeature*> neighbours = feature->GetCrossFeatures();
  return neighbours.AddUniqueList(feature->GetMitterFeatures());
}

CflFeature* TakeFrom(AFRList<CflFeature*>& pool, const AFRList<CflFeature*>& wanted) {
  for (CflFeature* feature : wanted) {
    if (!feature || !pool.Contains(feature)) continue;
    pool.Remove(feature);
    return feature;
  }
  return nullptr;
}

/// The features from one end of the chain to the other; empty when they don't make a run.
AFRList<CflFeature*> OrderLeafChainFeatures(const CflLeafChain* leaf) {
  AFRList<CflFeature*> pool = leaf->GetFeatures(), ordered;
  const int count = pool.Count();
  if (count == 0) return ordered;
  ordered.Append(pool[0]);
  pool.Remove(ordered[0]);
  while (ordered.Count() < count) {
    const AFRList<CflFeature*> before = Neighbours(ordered[0]), after = Neighbours(ordered[ordered.Count() - 1]);
    CflFeature* first = TakeFrom(pool, before);
    CflFeature* last = TakeFrom(pool, after);
    if (!first && !last) return {};
    if (first) ordered.Insert(first, 0);
    if (last) ordered.Append(last);
  }
  return ordered;
}

/// The edge continues smoothly past one of its ends, onto a face that is none of `supports`.
bool RunsOntoOtherFace(const MOD_EDGE& edge, const AFREntList<FRFACE>& supports) {
  const MOD_COEDGE own = edge.coedge(), partner = own.partner();
  for (const MOD_COEDGE& coedge : {own, partner})
    for (const MOD_COEDGE& beyond : {coedge.next(), coedge.previous()})
      if (CflIsTangentContinuation(coedge, beyond) && !supports.Contains(beyond.owner_face_partner())) return true;
  return false;
}

bool EndsRunOn(const CflLeafChain* leaf) {
  const AFRList<CflFeature*> ordered = OrderLeafChainFeatures(leaf);
  if (ordered.Count() == 0) return false;
  AFRList<CflFeature*> ends;
  ends.AddUnique(ordered[0]);
  ends.AddUnique(ordered[ordered.Count() - 1]);

  AFREntList<FRFACE> supports = leaf->GetSupportFaces();
  AFREntList<FREDGE> edges;
  for (const CflFeature* end : ends) {
    if (end->GetTopolType() == CflTopolType::Vertex) {
      GetCflFeatureFaces(end->GetCrossFeatures(), supports);
      continue;
    }
    for (const FREDGE& edge : end->GetTreeData()->GetEdgeList())
      if (edge.data()) edges.AddUnique(edge);
  }
  for (const FREDGE& edge : edges)
    if (RunsOntoOtherFace(edge, supports)) return true;
  return false;
}

bool YieldsToMitters(CflLeafChain* leaf) {
  for (CflLeafChain* mitter : leaf->GetMitterLeaves()) {
    if (mitter->IsSuppressed() != leaf->IsSuppressed()) return true;
    const CflChain *root = leaf->GetRootChain(), *other = mitter->GetRootChain();
    if (root != other && root->GetId() < other->GetId()) return true;
  }
  return false;
}

}  // namespace

void SetChainPicks(const AFRList<CflChain*>& chains) {
  int position = 0;
  for (CflChain* chain : chains) {
    if (chain) chain->SetId(position);
    ++position;
  }
  for (const CflChain* chain : chains) {
    if (!chain) continue;
    for (CflLeafChain* leaf : chain->GetLeafChains()) leaf->SetChainPick(!YieldsToMitters(leaf) && !EndsRunOn(leaf));
  }
}
