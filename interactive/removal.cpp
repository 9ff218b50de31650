#include "interactive/removal.h"

#include "fr/suppression.h"
#include "fr/topology.h"
#include "modeler/healing/removal_volume.h"

int RemoveFeatureFaces(const MOD_BODY& body, FRVolumeFeature& feature, MOD_BODY* solid) {
  MODENT_LIST faces;
  for (const MOD_FACE face : feature.GetFeatureFaces()) faces.add(face);
  const RemovalVolume change(faces);
  FRDeleteFacesControls controls;
  controls.LoopIndependentHealingFlag = 1;
  int isGone = FRSuppressor().DeleteFaces(body, &feature, controls);
  if (!isGone && FRRegion(feature.GetFeatureFaces()).GetOuterLoops().Count() > 1) {
    controls.LoopIndependentHealingFlag = 0;
    isGone = FRSuppressor().DeleteFaces(body, &feature, controls);
  }
  if (isGone && solid) *solid = change.Make();
  return isGone;
}
