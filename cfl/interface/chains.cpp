/*
 * Offers the chaining steps to the host. Functions that take controls copy them first, so that the
 * work runs on settings of its own; the work itself runs inside the guard that turns an exception
 * into an outcome.
 */
#include "cfl/chains/chaining.h"
#include "cfl/interface/guarded_call.h"

FROutcome CflChainChamfils(AFRList<CflFeature*>& features, AFRList<CflChain*>& chains,
                           const CflChainControls* controls) {
  const CflChainControls copy = CopyOf(controls);
  return CflGuardedCall([&] { ChainChamfils(copy, features, chains); });
}

FROutcome CflAddOtherFacesToChains(AFREntList<FRFACE>& faces, AFRList<CflChain*>& chains) {
  return CflGuardedCall([&] { AddOtherFacesToChains(faces, chains); });
}

FROutcome CflClusterChains(AFRList<CflChain*>& chains, AFRList<CflCluster*>& clusters,
                           const CflClusterControls* controls) {
  const CflClusterControls copy = CopyOf(controls);
  return CflGuardedCall([&] {
    ClusterChains(copy, chains, clusters);
    // Has to follow the clustering, since it orders the clusters collected there.
    SortClustersByDegree(clusters);
  });
}

FROutcome CflMergeChainsForRecreation(AFRList<CflChain*>& chains, const CflMergeChainControls* controls) {
  const CflMergeChainControls copy = CopyOf(controls);
  return CflGuardedCall([&] { MergeChainsForRecreation(copy, chains); });
}
