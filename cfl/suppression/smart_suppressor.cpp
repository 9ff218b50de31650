/*
 * Deletes blend chains with the modeler's delete_blends, either chain by chain or a whole cluster
 * at once. Both ways go through SuppressTogether, which works under a rollback mark and keeps the
 * result only if all the chains went and the change in volume suits them. Around that, the tree
 * edges are noted before the first deletion and the trees refreshed after the last one.
 */
#include "cfl/suppression/smart_suppressor.h"

#include <algorithm>

#include "cfl/interface/guarded_call.h"
#include "cfl/suppression/chain_suppressor.h"
#include "cfl/suppression/edge_trees.h"
#include "cfl/suppression/volume_change.h"
#include "foundation/entity_lists.h"

namespace {

/// After the body was rolled back: the features are on it again.
void ResetChain(CflChain& chain) {
  chain.SetSuppressed(0);
  chain.Update();
  for (const CflFeature* feature : chain.GetFeatures())
    if (feature)
      for (CflEdgeFeature* record : feature->GetTreeData()->GetEdgeFeatures()) record->Nullify();
}

AFRList<CflChain*> ChainsOf(const AFRList<CflCluster*>& clusters) {
  AFRList<CflChain*> chains;
  for (const CflCluster* cluster : clusters)
    if (cluster)
      for (CflChain* chain : cluster->GetChains()) chains.AddUnique(chain);
  return chains;
}

}  // namespace

void CflSmartSuppressor::SuppressChains(const AFRList<CflChain*>& chains) {
  m_createdEdges.StartFrom(chains);
  const AFREntList<FREDGE> known = KnownTreeEdges(chains);
  for (CflChain* chain : chains) {
    // A list of its own for each chain, so that one failure doesn't undo the others. A null chain
    // is refused by IsAdmitted.
    AFRList<CflChain*> alone;
    alone.Append(chain);
    SuppressTogether(alone);
  }
  RefreshEdgeTrees(m_body, chains, known);
}

void CflSmartSuppressor::SuppressClusters(const AFRList<CflCluster*>& clusters) {
  const AFRList<CflChain*> chains = ChainsOf(clusters);
  m_createdEdges.StartFrom(chains);
  const AFREntList<FREDGE> known = KnownTreeEdges(chains);
  for (CflCluster* cluster : clusters)
    if (cluster && !cluster->IsSuppressed() && SuppressTogether(cluster->GetChains())) cluster->SetSuppressed(1);
  RefreshEdgeTrees(m_body, chains, known);
}

bool CflSmartSuppressor::IsAdmitted(const CflChain* chain) const {
  // The null test stands first because the others read the chain.
  return chain && LiesOn(m_body, *chain) && !chain->IsSuppressed() && chain->AreChildFeaturesSuppressed() &&
         chain->IsSuppressable() && !chain->IsCliff() && !(m_controls.SkipIntrudingOption == 1 && chain->IsIntruding());
}

/// All or none: whatever fails, the body goes back to what it was.
bool CflSmartSuppressor::SuppressTogether(const AFRList<CflChain*>& chains) {
  AFREntList<FRFACE> faces;
  for (const CflChain* chain : chains)
    if (chain) faces.AddUniqueList(chain->GetFeatureFaces());
  const MODENT_LIST edges = EdgesOf(faces);

  // Measured before any deletion and over the faces of all the chains, since they are judged by
  // their joint effect.
  const VolumeChange change(faces);
  MilRollback mark;
  mark.SetMark(m_body);
  AFRList<CflChain*> gone;
  // Stops at the first refusal. Each chain is tested on the body as the earlier ones left it. An
  // empty list succeeds, as a change of 0 is within a limit of 0.
  const bool isDone = std::all_of(chains.begin(), chains.end(),
                                  [&](CflChain* chain) {
                                    if (!IsAdmitted(chain)) return false;
                                    if (!m_body.delete_blends(EntitiesOf(chain->GetFeatureFaces()))) return false;
                                    chain->SetSuppressed(1);
                                    gone.Append(chain);
                                    return true;
                                  }) &&
                      change.Suits(gone);
  if (!isDone) {
    mark.Rollback(m_body);
    // Only chains whose faces were deleted are in gone, and they're updated after the rollback,
    // when those faces are back.
    for (CflChain* chain : gone) ResetChain(*chain);
  }
  mark.DeleteMark(m_body);
  if (!isDone) return false;
  for (const MOD_EDGE edge : edges) m_createdEdges.Forget(edge);
  for (const CflChain* chain : gone) m_createdEdges.Record(*chain);
  return true;
}

FROutcome CflSmartSuppressChains(const FRBODY& body, AFRList<CflChain*>& chains,
                                 const CflSmartSuppressionControls& controls) {
  return CflGuardedCall([&] { CflSmartSuppressor(body, controls).SuppressChains(chains); });
}

FROutcome CflSmartSuppressClusters(const FRBODY& body, AFRList<CflCluster*>& clusters,
                                   const CflSmartSuppressionControls& controls) {
  return CflGuardedCall([&] { CflSmartSuppressor(body, controls).SuppressClusters(clusters); });
}
