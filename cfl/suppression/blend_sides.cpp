/*
 * Sorts the coedges of blend faces into springs, cross edges, mitres and none, and notes which
 * feature owns each face. Adding a feature walks its face's coedges twice: first by the feature's
 * own coedge lists, then to catch leftover sides that border a support found in the first walk.
 * Later steps reach the entries through Find and mark them as claimed, and AreAllClaimed reads
 * those marks.
 */
#include "cfl/suppression/blend_sides.h"

namespace {

MODENT_LIST CoedgesOf(const CflFeature& feature) {
  MODENT_LIST coedges;
  MOD_FACE(feature.GetFeatureData()->GetFace()).GetAllCoedges(coedges);
  return coedges;
}

}  // namespace

void BlendSides::Add(const AFRList<CflFeature*>& features) {
  for (CflFeature* feature : features)
    if (feature && feature->GetFeatureData()) Add(*feature);
}

BlendSide& BlendSides::SideOf(const MOD_COEDGE& coedge) {
  const MOD_COEDGE partner = coedge.partner();
  // The far side gets its entry first, so that nothing is inserted between taking the returned
  // reference and its use.
  if (!partner.isNULL()) m_sides[partner];
  return m_sides[coedge];
}

void BlendSides::Add(CflFeature& feature) {
  const CflFeatureData& data = *feature.GetFeatureData();
  for (const FRFACE& face : data.GetFaceList()) m_features[face] = &feature;
  AFREntList<FRFACE> supports[2];
  const MODENT_LIST coedges = CoedgesOf(feature);
  for (int i = 0; i < coedges.num_ents(); ++i) {
    const MOD_COEDGE coedge(coedges[i]);
    BlendSide& side = SideOf(coedge);
    // The first list wins for a coedge that is in both.
    const int support = data.GetSpringCoedges1().Contains(coedge)   ? 1
                        : data.GetSpringCoedges2().Contains(coedge) ? 2
                                                                    : 0;
    if (support) {
      side.kind = support == 1 ? data.GetSupportCoedgeType1() : data.GetSupportCoedgeType2();
      side.support = support;
      supports[support - 1].AddUnique(coedge.owner_face_partner());
    } else {
      side.kind = data.GetCrossCoedges().Contains(coedge)    ? CflCoedgeType::Cross
                  : data.GetMitterCoedges().Contains(coedge) ? CflCoedgeType::Mitter
                                                             : CflCoedgeType::None;
    }
  }
  // A support that the face meets away from its springs is one there as well.
  for (int i = 0; i < coedges.num_ents(); ++i) {
    // This needs a walk of its own, as the supports are complete only after all springs have been
    // seen. Support 1 is tried first, and a kind that it sets keeps support 2 from replacing it.
    const MOD_COEDGE coedge(coedges[i]);
    BlendSide& side = SideOf(coedge);
    for (const int support : {1, 2}) {
      if (side.kind != CflCoedgeType::None || !supports[support - 1].Contains(coedge.owner_face_partner())) continue;
      side.kind = support == 1 ? data.GetSupportCoedgeType1() : data.GetSupportCoedgeType2();
      side.support = support;
    }
  }
}

const CflFeature* BlendSides::FeatureOf(const MOD_FACE& face) const {
  CflFeature* const* feature = m_features.Find(face);
  return feature ? *feature : nullptr;
}

bool BlendSides::AreAllClaimed(const CflFeature& feature) {
  const MODENT_LIST coedges = CoedgesOf(feature);
  for (int i = 0; i < coedges.num_ents(); ++i) {
    // A coedge without an entry doesn't count as open, so a feature that was never added can pass
    // as claimed.
    const BlendSide* side = Find(MOD_COEDGE(coedges[i]));
    if (side && !side->is_claimed) return false;
  }
  return true;
}
