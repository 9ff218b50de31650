#include "cfl/chains/topologies.h"
#include "cfl/model/interaction_checker.h"
#include "fr/cfl/chains.h"
#include "topology/coedges.h"

// What suppression asks before it removes a chain. A group answers from its leaf chains,
// a leaf chain from its features.

int CflChain::IsSuppressable() const {
  if (m_suppressFlag >= 0) return m_suppressFlag > 0;
  for (const CflLeafChain* leaf : GetLeafChains())
    if (!leaf->IsSuppressable()) return 0;
  return 1;
}

int CflChain::IsCliff() const {
  for (const CflLeafChain* leaf : GetLeafChains())
    if (!leaf->IsCliff()) return 0;
  return 1;
}

int CflChain::IsIntruding() const {
  for (const CflLeafChain* leaf : GetLeafChains())
    if (leaf->IsIntruding()) return 1;
  return 0;
}

namespace {

/// The boundary runs on smoothly from the coedge to the next one, into another surface.
bool RunsOntoOtherSurface(const MOD_COEDGE& coedge) {
  const MOD_COEDGE next = coedge.next();
  if (normalise(coedge.end_dir()) != normalise(next.start_dir())) return false;
  const MOD_FACE before = coedge.owner_face_partner(), after = next.owner_face_partner();
  return before != after && !before.geometry_is_same(after);
}

}  // namespace

// A concave feature can't go where its face turns smoothly from one neighbour to another:
// the neighbours would have to meet along an edge that ends nowhere.
int CflChain::IsChamferSuppressable() const {
  for (const CflFeature* feature : GetFeatures()) {
    if (!feature || !feature->GetFeatureData() || !feature->GetGeom()) continue;
    if (feature->GetGeom()->GetAngleType() != CflAngleType::Concave) continue;
    for (const MOD_COEDGE& coedge : CoedgesOf(feature->GetFeatureData()->GetFace()))
      if (RunsOntoOtherSurface(coedge)) return 0;
  }
  return 1;
}

int CflLeafChain::IsSuppressable() const {
  if (GetSuppressFlag() >= 0) return GetSuppressFlag() > 0;
  return !IsDangling() && !IsInteracting();
}

int CflLeafChain::IsDangling() const {
  for (const CflFeatureData* topology : TopologiesOf(GetFeatures()))
    if (topology->IsDangling()) return 1;
  return 0;
}

int CflLeafChain::IsInteracting() const {
  for (const CflFeatureData* topology : TopologiesOf(GetFeatures()))
    if (topology->IsInteracting()) return 1;
  return 0;
}

int CflLeafChain::IsCliff() const {
  int cliff = 0;
  for (const CflFeature* feature : GetFeatures()) {
    if (!feature || !feature->GetFeatureData()) continue;
    if (feature->GetFeatureData()->IsCliff())
      cliff = 1;
    else if (feature->GetTopolType() == CflTopolType::Edge)
      return 0;
  }
  return cliff;
}

int CflLeafChain::IsIntruding() const {
  for (const CflFeature* feature : GetFeatures()) {
    if (!feature || !feature->GetFeatureData()) continue;
    feature->GetFeatureData()->Update();
    if (CflInteractionChecker(feature).IsIntruding()) return 1;
  }
  return 0;
}
