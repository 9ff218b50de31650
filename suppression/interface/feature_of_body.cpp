#include "suppression/interface/feature_of_body.h"

#include <algorithm>

bool AreFacesOf(const MOD_BODY& body, const AFREntList<FRFACE>& faces) {
  const auto isOwn = [&](const MOD_FACE& face) { return face.is_live() && face.body() == body; };
  return body.is_live() && std::all_of(faces.begin(), faces.end(), isOwn);
}

bool IsFeatureOf(const MOD_BODY& body, const FRVolumeFeature* feature) {
  return feature && AreFacesOf(body, feature->GetFeatureFaces());
}
