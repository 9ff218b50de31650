/*
 * Looks up blends by face, and uses this to find the free-form faces where several blends run
 * together. FindCornerFaces goes through the neighbours of a chain's faces and drops the
 * unsuitable ones, then IsCorner judges the rest by what surrounds them. A neighbour counts as a
 * blend only if its chain was in the list that the map was built from.
 */
#include "cfl/suppression/corner_faces.h"
#include "topology/coedges.h"

BlendsByFace::BlendsByFace(const AFRList<CflChain*>& chains) {
  for (const CflChain* chain : chains) {
    if (!chain) continue;
    for (CflFeature* feature : chain->GetFeatures())
      if (feature && feature->GetFeatureData()) m_blends[feature->GetFeatureData()->GetFace()] = feature;
  }
}

CflFeature* BlendsByFace::At(const FRFACE& face) const {
  CflFeature* const* blend = m_blends.Find(face);
  return blend ? *blend : nullptr;
}

namespace {

// A face that is no blend gives false here and so remains a candidate, as does a blend that is
// alone in its root chain.
bool IsPartOfLongerChain(const CflFeature* blend) {
  return blend && blend->GetChain() && blend->GetChain()->GetRootChain()->GetFeatures().Count() > 1;
}

/// Several blends end at the face, and all else around it is what these lean on.
bool IsCorner(const MOD_FACE& face, const BlendsByFace& blends) {
  int ends = 0;
  AFREntList<FRFACE> others, supports;
  for (const MOD_FACE neighbour : FacesAround(face)) {
    const CflFeature* blend = blends.At(neighbour);
    if (!blend) {
      others.Append(neighbour);
      continue;
    }
    ++ends;
    supports.AddUniqueList(blend->GetFeatureData()->GetSpringFaces1());
    supports.AddUniqueList(blend->GetFeatureData()->GetSpringFaces2());
  }
  // Two blends and a wall that supports neither make no corner, since the wall is among the others
  // but not among the supports.
  return ends > 1 && !supports.Contains(face) && supports.ContainsAll(others);
}

}  // namespace

AFREntList<FRFACE> FindCornerFaces(const CflChain& chain, const BlendsByFace& blends) {
  const AFREntList<FRFACE> own = chain.GetFeatureFaces();
  AFREntList<FRFACE> corners;
  for (const MOD_FACE blend : own)
    for (const MOD_FACE face : FacesAround(blend)) {
      const bool isFreeForm = face.analytic_type() == mil_surf_type::general;
      if (!isFreeForm || own.Contains(face) || IsPartOfLongerChain(blends.At(face))) continue;
      if (IsCorner(face, blends)) corners.AddUnique(face);
    }
  return corners;
}
