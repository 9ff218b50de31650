/*
 * Ties chains and clusters to each other and lifts relations between chains to clusters, which
 * gives a complete answer only once the related chains have their clusters.
 */
#include "fr/cfl/chains.h"

void CflChain::SetCluster(CflCluster* cluster) {
  m_cluster = cluster;
}

void CflCluster::AddChain(CflChain* chain) {
  if (!chain) return;
  m_chains.AddUnique(chain);
  chain->SetCluster(this);
}

AFRList<CflCluster*> CflCluster::RelatedClusters(AFRList<CflChain*> (CflChain::*relation)()) {
  AFRList<CflCluster*> clusters;
  for (CflChain* chain : GetChains())
    for (const CflChain* related : (chain->*relation)())
      if (related && related->GetCluster()) clusters.AddUnique(related->GetCluster());
  // Chains of one cluster may depend on each other, which leads back to this cluster.
  clusters.Remove(this);
  return clusters;
}

AFRList<CflCluster*> CflCluster::GetChildClusters() {
  return RelatedClusters(&CflChain::GetChildChains);
}
AFRList<CflCluster*> CflCluster::GetParentClusters() {
  return RelatedClusters(&CflChain::GetParentChains);
}
