/*
 * Keeps the faces of a feature and of its base as lists without repeats, and gathers the coedges
 * along the outer loops of the feature.
 */
#include "fr/topology/volume_feature.h"

#include "fr/topology/region.h"

FRVolumeFeature::FRVolumeFeature(const AFREntList<FRFACE>& featureFaces, const AFREntList<FRFACE>& baseFaces,
                                 FRVolumeType type)
    : m_type(type) {
  SetFeatureFaces(featureFaces);
  SetBaseFaces(baseFaces);
}

void FRVolumeFeature::SetFeatureFaces(const AFREntList<FRFACE>& faces) {
  // Built in a list apart, so the new faces replace the old ones instead of joining them.
  AFREntList<FRFACE> once;
  m_featureFaces = std::move(once.AddUniqueList(faces));
}

void FRVolumeFeature::SetBaseFaces(const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> once;
  m_baseFaces = std::move(once.AddUniqueList(faces));
}

AFREntList<FRCOEDGE> FRFeatureUtil::GetBoundaryCoedges(const FRVolumeFeature* feature) {
  AFREntList<FRCOEDGE> coedges;
  // No feature gives an empty list.
  if (!feature) return coedges;
  const FRRegion region(feature->GetFeatureFaces());
  for (const FRBoundary* loop : region.GetOuterLoops()) loop->GetBoundaryCoedges(coedges);
  return coedges;
}
