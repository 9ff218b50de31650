#include "fr/cfl.h"

namespace {

template <class T>
void DeleteAll(AFRList<T*>& list) {
  for (T* element : list) delete element;
  list.Clear();
}

}  // namespace

void CflDeleteFeatures(AFRList<CflFeature*>& features) {
  DeleteAll(features);
}
void CflDeleteChains(AFRList<CflChain*>& chains) {
  DeleteAll(chains);
}
void CflDeleteClusters(AFRList<CflCluster*>& clusters) {
  DeleteAll(clusters);
}
