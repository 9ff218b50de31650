/*
 * Narrows the lookup of a face's blend to those with feature data and a shape.
 */
#include "pockets/pool/blends.h"

CflFeature* BlendOf(const McPocketUtil& util, const MOD_FACE& face) {
  CflFeature* blend = nullptr;
  const bool isKnown = util.GetFilletFeature(face, blend) && blend && blend->GetFeatureData() && blend->GetGeom();
  return isKnown ? blend : nullptr;
}
