#include <cmath>
#include <unordered_map>

#include "cfl/chains/chaining.h"

namespace {

/// Features by their first face. A map of the given list alone: marks that others left on
/// the faces name features of other lists.
class FeatureOfFace {
 public:
  explicit FeatureOfFace(const AFRList<CflFeature*>& features) {
    for (CflFeature* feature : features)
      if (feature && feature->GetFeatureData())
        m_features.emplace(feature->GetFeatureData()->GetFace().data(), feature);
    m_features.erase(nullptr);
  }
  CflFeature* Across(const MOD_COEDGE& coedge) const {
    const auto it = m_features.find(coedge.owner_face_partner().data());
    return it == m_features.end() ? nullptr : it->second;
  }

 private:
  std::unordered_map<const MDLFace*, CflFeature*> m_features;
};

void RelateAlong(const AFREntList<FRCOEDGE>& springs, CflCoedgeType support, CflFeature* feature,
                 const FeatureOfFace& featureOf) {
  if (!IsCflRelationSupportType(support)) return;
  for (const FRCOEDGE& coedge : springs) {
    CflFeature* parent = featureOf.Across(coedge);
    if (!parent) continue;
    feature->AddParentFeature(parent);
    parent->AddChildFeature(feature);
  }
}

void RelateToNeighbours(CflFeature* feature, const FeatureOfFace& featureOf) {
  const CflFeatureData* topology = feature->GetFeatureData();
  for (const FRCOEDGE& coedge : topology->GetCrossCoedges())
    if (CflFeature* cross = featureOf.Across(coedge)) feature->AddCrossFeature(cross);
  for (const FRCOEDGE& coedge : topology->GetMitterCoedges())
    if (CflFeature* mitter = featureOf.Across(coedge)) feature->AddMitterFeature(mitter);
  RelateAlong(topology->GetSpringCoedges1(), topology->GetSupportCoedgeType1(), feature, featureOf);
  RelateAlong(topology->GetSpringCoedges2(), topology->GetSupportCoedgeType2(), feature, featureOf);
}

AFREntList<FRFACE> SpringFaces(const CflFeature* feature) {
  AFREntList<FRFACE> faces = feature->GetFeatureData()->GetSpringFaces1();
  return faces.AddUniqueList(feature->GetFeatureData()->GetSpringFaces2());
}

bool ShareSupport(const CflFeature* a, const CflFeature* b) {
  const AFREntList<FRFACE> ofA = SpringFaces(a), ofB = SpringFaces(b);
  for (const FRFACE& face : ofA)
    if (ofB.Contains(face)) return true;
  return false;
}

/// Two blends that a third one rests on meet at an angle when they share a support.
void RelateParents(const CflFeature* feature) {
  const AFRList<CflFeature*> parents = feature->GetParentFeatures();
  for (int i = 0; i < parents.Count(); ++i)
    for (int j = i + 1; j < parents.Count(); ++j) {
      if (!ShareSupport(parents[i], parents[j])) continue;
      parents[i]->AddMitterFeature(parents[j]);
      parents[j]->AddMitterFeature(parents[i]);
    }
}

double ConstantRadius(const CflFeature* feature) {
  const CflGeom* geometry = feature->GetGeom();
  if (!geometry || geometry->GetType() != CflGeomType::ConstEdgeFillet) return 0.0;
  return std::abs(static_cast<const CflConstEdgeFillet*>(geometry)->GetRadius());
}

int CompareByRadius(const CflFeature* a, const CflFeature* b) {
  if (!a || !b) return 0;
  return ConstantRadius(a) > ConstantRadius(b) + FR_RESABS ? 1 : -1;
}

}  // namespace

void BuildFeatureRelations(AFRList<CflFeature*>& features) {
  const FeatureOfFace featureOf(features);
  for (CflFeature* feature : features)
    if (feature) RelateToNeighbours(feature, featureOf);
  for (const CflFeature* feature : features)
    if (feature) RelateParents(feature);
  features.Sort(CompareByRadius);
}
