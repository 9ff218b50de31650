#include "pockets/pool/pocket_util.h"

namespace {

/// A pocket rests on the faces around its opening. One that has none, or that runs through in
/// several places, is no pocket of its own; flats and slots around an island need no such faces.
int IsToGo(const FRMcPocketFeature* feature) {
  return feature && !feature->GetOpenSlotWithIslandFlag() && !feature->GetMillTurnFlatFlag() &&
         (feature->GetSharedEndFaces2().Count() == 0 || feature->GetMultThruFlag() == 1);
}

}  // namespace

void McPocketUtil::PruneClusters(const AFRList<FRMcPocketCluster*>& clusters) const {
  for (FRMcPocketCluster* cluster : clusters) {
    if (!cluster) continue;
    AFRList<FRMcPocketFeature*> leaving;  // judged before any goes
    for (FRMcPocketFeature* feature : cluster->GetFeatures())
      if (IsToGo(feature)) leaving.Append(feature);
    for (FRMcPocketFeature* feature : leaving) cluster->RemoveFeature(feature);
  }
}
