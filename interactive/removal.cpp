#include "interactive/removal.h"

#include "fr/suppression.h"
#include "fr/topology.h"

int RemoveFeatureFaces(const MOD_BODY& body, FRVolumeFeature& feature, MOD_BODY* solid) {
  FRDeleteFacesControls controls;
  controls.LoopIndependentHealingFlag = 1;
  if (FRSuppressor().DeleteFaces(body, &feature, controls, solid)) return 1;
  const FRRegion region(feature.GetFeatureFaces());
  controls.LoopIndependentHealingFlag = 0;
  return region.GetOuterLoops().Count() > 1 && FRSuppressor().DeleteFaces(body, &feature, controls, solid);
}
