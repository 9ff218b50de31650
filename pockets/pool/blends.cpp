#include "pockets/pool/blends.h"

CflFeature* BlendOf(const McPocketUtil& util, const MOD_FACE& face) {
  CflFeature* blend = nullptr;
  const bool isKnown = util.GetFilletFeature(face, blend) && blend && blend->GetFeatureData() && blend->GetGeom();
  return isKnown ? blend : nullptr;
}

bool LeansOn(const CflFeature& blend, const MOD_FACE& face) {
  const CflFeatureData* const where = blend.GetFeatureData();
  return where && (where->GetSpringFaces1().Contains(face) || where->GetSpringFaces2().Contains(face));
}

bool LeansOn(const CflFeature& blend, const AFREntList<FRFACE>& faces) {
  return std::any_of(faces.begin(), faces.end(), [&](const MOD_FACE& face) { return LeansOn(blend, face); });
}
