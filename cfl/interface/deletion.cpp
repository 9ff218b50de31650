/*
 * Deletes the features, chains or clusters that a list holds, through one shared helper.
 */
#include "foundation/delete_all.h"
#include "fr/cfl.h"

void CflDeleteFeatures(AFRList<CflFeature*>& features) {
  DeleteAll(features);
}
void CflDeleteChains(AFRList<CflChain*>& chains) {
  DeleteAll(chains);
}
void CflDeleteClusters(AFRList<CflCluster*>& clusters) {
  DeleteAll(clusters);
}
