#include <cmath>
#include <unordered_map>

#include "cfl/chains/chaining.h"

namespace {

/// Features by their first face. A map of the given list alone: marks that others left on
/// the faces name features of other lists.
class FeatureOfFace {
 public:
  explicit FeatureOfFace(const AFRList<CflFeature*>& features) {
    for (CflFeature* feature : features) {
      if (!feature || !feature->GetFeatureData()) continue;
      m_features.emplace(feature->GetFeatureData()->GetFace().data(), feature);
      m_places.emplace(feature, m_places.size());
    }
    m_features.erase(nullptr);
  }
  /// The feature's position in the list.
  std::size_t Place(const CflFeature* feature) const { return m_places.at(feature); }
  CflFeature* Across(const MOD_COEDGE& coedge) const {
    const auto it = m_features.find(coedge.owner_face_partner().data());
    return it == m_features.end() ? nullptr : it->second;
  }

 private:
  std::unordered_map<const MDLFace*, CflFeature*> m_features;
  std::unordered_map<const CflFeature*, std::size_t> m_places;
};

double ConstantRadius(const CflFeature* feature) {
  const CflGeom* geometry = feature->GetGeom();
  if (!geometry || geometry->GetType() != CflGeomType::ConstEdgeFillet) return 0.0;
  return std::abs(static_cast<const CflConstEdgeFillet*>(geometry)->GetRadius());
}

/// How far the body turns across a chamfer. One that was cut into another turns less.
double ChamferTurn(const CflFeature* feature) {
  const CflGeom* geometry = feature->GetGeom();
  if (!geometry || geometry->GetType() != CflGeomType::EdgeChamfer) return 0.0;
  const auto* chamfer = static_cast<const CflEdgeChamfer*>(geometry);
  return std::abs(chamfer->GetAngle1()) + std::abs(chamfer->GetAngle2());
}

bool LeansAlong(const CflFeature* feature, const MOD_COEDGE& coedge) {
  const CflFeatureData* topology = feature->GetFeatureData();
  return (IsCflRelationSupportType(topology->GetSupportCoedgeType1()) &&
          topology->GetSpringCoedges1().Contains(coedge)) ||
         (IsCflRelationSupportType(topology->GetSupportCoedgeType2()) &&
          topology->GetSpringCoedges2().Contains(coedge));
}

/// Of two blends that lean on each other, the smaller one was made on the larger, which else
/// would have to go before and after it. Of equal ones the earlier in the list counts as larger.
bool IsSmaller(const CflFeature* feature, const CflFeature* other, const FeatureOfFace& featureOf) {
  for (const auto measure : {ConstantRadius, ChamferTurn}) {
    const double own = measure(feature), others = measure(other);
    if (std::abs(own - others) > CflGlobals::GetZeroTol()) return own < others;
  }
  return featureOf.Place(feature) > featureOf.Place(other);
}

void RelateAlong(const AFREntList<FRCOEDGE>& springs, CflCoedgeType support, CflFeature* feature,
                 const FeatureOfFace& featureOf) {
  if (!IsCflRelationSupportType(support)) return;
  for (const FRCOEDGE& coedge : springs) {
    CflFeature* parent = featureOf.Across(coedge);
    if (!parent) continue;
    if (LeansAlong(parent, MOD_COEDGE(coedge).partner())) {
      const MOD_FACE face = MOD_COEDGE(coedge).owner_face();
      if (face.geometry_is_same(MOD_COEDGE(coedge).owner_face_partner())) {
        feature->AddCrossFeature(parent);  // one blend, split lengthwise
        continue;
      }
      // What was settled before stays so, also when the list stands in another order now.
      const bool isParent = feature->GetChildFeatures().Contains(parent);
      if (isParent || !IsSmaller(feature, parent, featureOf)) continue;
    }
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

int CompareByRadius(const CflFeature* a, const CflFeature* b) {
  if (!a || !b) return 0;
  return ConstantRadius(a) > ConstantRadius(b) + FR_RESABS ? 1 : -1;
}

}  // namespace

void BuildFeatureRelations(AFRList<CflFeature*>& features) {
  const FeatureOfFace featureOf(features);
  for (CflFeature* feature : features)
    if (feature && feature->GetFeatureData()) RelateToNeighbours(feature, featureOf);
  for (const CflFeature* feature : features)
    if (feature) RelateParents(feature);
  features.Sort(CompareByRadius);
}
