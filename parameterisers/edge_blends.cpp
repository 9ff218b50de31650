#include "parameterisers/edge_blends.h"

bool IsEdgeBlend(const CflFeature* blend) {
  return blend && blend->GetTopolType() != CflTopolType::Vertex && blend->GetFeatureData();
}

AFREntList<FRFACE> SupportsOf(const CflFeature& blend) {
  AFREntList<FRFACE> supports = blend.GetFeatureData()->GetSpringFaces1();
  return supports.AddUniqueList(blend.GetFeatureData()->GetSpringFaces2());
}
