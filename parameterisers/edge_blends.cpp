#include "parameterisers/edge_blends.h"

#include "fr/parameterisers/param_utils.h"
#include "fr/topology.h"

bool IsEdgeBlend(const CflFeature* blend) {
  return blend && blend->GetTopolType() != CflTopolType::Vertex && blend->GetFeatureData();
}

AFREntList<FRFACE> SupportsOf(const CflFeature& blend) {
  AFREntList<FRFACE> supports = blend.GetFeatureData()->GetSpringFaces1();
  return supports.AddUniqueList(blend.GetFeatureData()->GetSpringFaces2());
}

AFRList<CflFeature*> BlendsBeside(const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> around;
  FRFaceUtil::GetAdjacentFaces(faces, around);
  AFRList<CflFeature*> blends;
  for (const FRFACE& face : around) {
    CflFeature* const blend = QueryCflFeatureFaceAttrib(face);
    if (TXPParamUtils().IsSpringFound(faces, blend)) blends.AddUnique(blend);
  }
  return blends;
}

void RecordSharpEdge(const CflFeature& blend, const FRPosition& point, int primarySupport) {
  double coordinates[3];
  point.get(coordinates);
  auto* const edge = new CflEdgeFeature(FREDGE(), 1);
  edge->SetPoint(coordinates);
  edge->SetPrimarySupport(primarySupport);
  blend.GetTreeData()->AddEdgeFeature(edge);
}
