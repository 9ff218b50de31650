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

/// The deeper pocket first; on one level the older one.
int CompareFeaturesByDepth(FRMcPocketFeature* const& a, FRMcPocketFeature* const& b) {
  if (!a || !b) return 1;
  double axis[3], bottomA[3], bottomB[3];
  a->GetAxis(axis);
  a->GetBottomAxialPoint(bottomA);
  b->GetBottomAxialPoint(bottomB);
  const double ahead = FRUnitVector(axis) % normalise(FRPosition(bottomB) - FRPosition(bottomA));
  if (std::fabs(ahead) >= FR_RESABS) return ahead < 0 ? 1 : -1;
  return a->GetFeatureID() && b->GetFeatureID() && a->GetFeatureID() > b->GetFeatureID() ? -1 : 1;
}
