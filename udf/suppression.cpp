#include "udf/suppression.h"

#include "fr/suppression.h"
#include "fr/topology.h"

namespace {

/// What was cut into a part meets it mostly at convex edges, what stands on it at concave ones.
FRVolumeType VolumeTypeOf(const AFREntList<FRFACE>& faces) {
  const FRVolumeFeature feature(faces, {}, FRVolumeType::neither);
  int convex = 0, concave = 0;
  for (const MOD_COEDGE coedge : FRFeatureUtil::GetBoundaryCoedges(&feature)) {
    const FRConvexity convexity = FREdgeUtil::GetMidConvexityType(coedge.edge());
    convex += convexity == FRConvexity::convex;
    concave += convexity == FRConvexity::concave;
  }
  return concave > convex ? FRVolumeType::protrusion : FRVolumeType::depression;
}

}  // namespace

bool SuppressUdfFeature(const MOD_BODY& body, UdfFeatureBase& feature) {
  AFREntList<FRFACE> faces, baseFaces;
  feature.GetFeatureFaces(faces);
  feature.GetBaseFaces(baseFaces);
  if (faces.Count() == 0) return false;
  FRVolumeFeature volume(faces, baseFaces, VolumeTypeOf(faces));

  // Each end of a gap by itself, or else all together.
  for (const int byLoop : {1, 0}) {
    FRDeleteFacesControls controls;
    controls.LoopIndependentHealingFlag = byLoop;
    MOD_BODY solid;
    if (!FRSuppressor().DeleteFacesAndCreateSolid(body, &volume, controls, solid)) continue;
    feature.SetSuppressed(1);
    feature.SetFeatureSolid(solid);
    return true;
  }
  return false;
}
