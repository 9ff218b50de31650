/*
 * Picks the route by which chains are removed, from the order type that the body holds, and falls
 * back from one route to the other where that type allows it. The two free functions build a
 * suppressor for a single call and run it inside CflGuardedCall, whose outcome they return.
 * Clusters take the same path as chains, each wrapped in a temporary chain.
 */
#include "cfl/suppression/chain_suppressor.h"

#include "cfl/interface/guarded_call.h"

void CflSuppressor::SuppressChains(AFRList<CflChain*>& chains) {
  switch (m_body.GetSuppressionOrderType()) {
    case eFRDeleteFaceOption::smartFirst:
      // With chamferSupressionThruSM set, the smart route isn't even tried. Otherwise the modeler
      // gets its turn only if some feature is left.
      if (chamferSupressionThruSM || !SuppressChainsSmart(chains)) SuppressChainsThroughModeler(chains);
      break;
    case eFRDeleteFaceOption::smartOnly:
      SuppressChainsSmart(chains);
      break;
    case eFRDeleteFaceOption::modelerOnly:
      SuppressChainsThroughModeler(chains);
      break;
    case eFRDeleteFaceOption::smartThenModeler:
      if (!SuppressChainsSmart(chains)) SuppressChainsThroughModeler(chains);
      break;
    case eFRDeleteFaceOption::modelerThenSmart:
      SuppressChainsThroughModeler(chains);
      SuppressChainsSmart(chains);
      break;
  }
}

int CflSuppressor::SuppressChainsSmart(AFRList<CflChain*>& chains) {
  CflSmartSuppressionControls controls;
  controls.SkipIntrudingOption = m_controls.GetVolumeIntrusionOption();
  CflSmartSuppressChains(m_body, chains, controls);
  // The features' own state decides, not the call above. A single one left in any chain gives 0,
  // and an empty list gives 1.
  for (const CflChain* chain : chains) {
    if (!chain) continue;
    for (const CflFeature* feature : chain->GetFeatures())
      if (feature && !feature->IsSuppressed()) return 0;
  }
  return 1;
}

void CflSuppressor::SuppressClusters(const AFRList<CflCluster*>& clusters) {
  for (const CflCluster* cluster : clusters) {
    if (!cluster) continue;
    auto* const group = new CflChain;
    for (CflChain* chain : cluster->GetChains()) group->AddChain(chain);
    AFRList<CflChain*> groups;
    groups.Append(group);
    SuppressChains(groups);
    // The group is only a wrapper, so the cluster's chains are taken out before it is deleted.
    for (CflChain* chain : cluster->GetChains()) group->RemoveChain(chain);
    delete group;
  }
}

bool LiesOn(const MOD_BODY& body, const CflChain& chain) {
  // Faces that are no longer live are passed over, so a chain with no live face counts as lying on
  // the body.
  for (const MOD_FACE face : chain.GetFeatureFaces())
    if (face.is_live() && !(face.body() == body)) return false;
  return true;
}

FROutcome CflSuppressChamfils(const FRBODY& body, AFRList<CflChain*>& chains, const CflSuppressionControls* controls) {
  return CflGuardedCall(
      [&] { CflSuppressor(body, controls ? *controls : CflSuppressionControls()).SuppressChains(chains); });
}

FROutcome CflSuppressClusters(const FRBODY& body, AFRList<CflCluster*>& clusters,
                              const CflSuppressionControls* controls) {
  return CflGuardedCall(
      [&] { CflSuppressor(body, controls ? *controls : CflSuppressionControls()).SuppressClusters(clusters); });
}
