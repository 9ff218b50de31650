/*
 * Gathers what a chain or layer knows from what it holds: faces, related chains and suppression
 * state. A layer asks its chains and a chain asks its features, and null entries are skipped in
 * those loops. GetFeatureFaces adds to the list on the way up, so a caller that wants only the new
 * faces passes an empty one.
 */
#include "fr/holes/chain.h"

FRHoleChain::FRHoleChain(const FRHoleChain& other) : FRFeature(other) {
  *this = other;
}

// The copy points to the same features, and those still name their old chain. The solid is left
// out because the destructor deletes it, and two chains would delete one body.
FRHoleChain& FRHoleChain::operator=(const FRHoleChain& other) {
  m_features = other.m_features;
  m_id = other.m_id;
  m_volumeType = other.m_volumeType;
  m_suppressFlag = other.m_suppressFlag;
  m_suppressed = other.m_suppressed;
  m_axis = other.m_axis;
  m_upper = other.m_upper;
  m_lower = other.m_lower;
  m_type = other.m_type;
  m_alongSetup = other.m_alongSetup;
  return *this;
}

FRHoleChain::~FRHoleChain() {
  MOD_BODY(m_solid).delete_body();
}

void FRHoleChain::SetSuppressedFlag(int suppressed) {
  m_suppressed = suppressed;
  for (FRHoleFeature* feature : m_features)
    if (feature) feature->SetSuppressedFlag(suppressed);
}

namespace {

using Relation = const AFRList<FRHoleFeature*>& (FRHoleFeature::*)() const;

// Follows the given relation from each feature to the related ones and lists each of their chains
// once. A relation within one chain puts that chain in its own result.
AFRList<FRHoleChain*> RelatedChains(const AFRList<FRHoleFeature*>& features, Relation relation) {
  AFRList<FRHoleChain*> chains;
  for (const FRHoleFeature* feature : features) {
    if (!feature) continue;
    for (const FRHoleFeature* related : (feature->*relation)()) chains.AddUnique(related->GetChain());
  }
  return chains;
}

}  // namespace

AFRList<FRHoleChain*> FRHoleChain::GetParentChains() const {
  return RelatedChains(m_features, &FRHoleFeature::GetParentFeatures);
}
AFRList<FRHoleChain*> FRHoleChain::GetChildChains() const {
  return RelatedChains(m_features, &FRHoleFeature::GetChildFeatures);
}
AFRList<FRHoleChain*> FRHoleChain::GetIntersectingChains() const {
  return RelatedChains(m_features, &FRHoleFeature::GetIntersectingFeatures);
}

// A chain runs against its features: its end 1 is end 2 of the first feature, and its end 2 is end
// 1 of the last.
void FRHoleChain::GetChainEndFaces1(AFREntList<FRFACE>& faces) const {
  if (const FRHoleFeature* first = m_features[0]) faces = first->GetSupportEndFaces2();
}

void FRHoleChain::GetChainEndFaces2(AFREntList<FRFACE>& faces) const {
  if (const FRHoleFeature* last = m_features[m_features.Count() - 1]) faces = last->GetSupportEndFaces1();
}

int FRHoleChain::GetFeatureFaces(AFREntList<FRFACE>& faces, int withoutVirtualEnds) const {
  for (const FRHoleFeature* feature : m_features) {
    if (!feature) continue;
    // The feature overwrites the list it is given, so its faces go through a list of their own.
    AFREntList<FRFACE> own;
    feature->GetFeatureFaces(own, withoutVirtualEnds);
    faces.AddUniqueList(own);
  }
  return 1;
}

// ---- layers

int FRHoleLayer::GetFeatureFaces(AFREntList<FRFACE>& faces, int withoutVirtualEnds) const {
  for (const FRHoleChain* chain : m_chains)
    if (chain) chain->GetFeatureFaces(faces, withoutVirtualEnds);
  return 1;
}

// All or nothing: a single chain with suppress flag 0 empties the list, including what the caller
// had put in. With flags 1, 1 and 0 the faces of the first two chains are gathered and dropped
// again. Chains already suppressed add nothing.
int FRHoleLayer::GetFeatureFacesToBeSuppressed(AFREntList<FRFACE>& faces, int withoutVirtualEnds) const {
  for (const FRHoleChain* chain : m_chains) {
    if (!chain) continue;
    if (chain->GetSuppressFlag() == 0) {
      faces.Clear();
      return 0;
    }
    if (chain->GetSuppressedFlag() != 1) chain->GetFeatureFaces(faces, withoutVirtualEnds);
  }
  return 1;
}

FRHoleNCMcInfo::~FRHoleNCMcInfo() = default;
