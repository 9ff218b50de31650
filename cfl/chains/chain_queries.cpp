/*
 * Answers questions about a chain by walking from its leaf chains to their features, and from
 * those to topology data or to related features. A relation between features becomes one between
 * chains by way of the related feature's chain and that chain's root. Suppression can also be
 * answered from a stored value, which takes precedence over the features. The update methods
 * refresh the topology, and Update() also refills a support side that has come out empty.
 */
#include "cfl/chains/topologies.h"
#include "fr/cfl/chains.h"

// What a chain holds, touches and depends on, read from its features each time it is asked.

AFRList<CflFeature*> CflChain::GetFeatures() const {
  AFRList<CflFeature*> features;
  GetFeatures(features);
  return features;
}

// A vertex blend stands in every leaf chain that runs into it, but is one feature.
void CflChain::GetFeatures(AFRList<CflFeature*>& features) const {
  for (const CflLeafChain* leaf : GetLeafChains())
    for (CflFeature* feature : leaf->GetFeatures()) {
      if (feature->GetTopolType() == CflTopolType::Vertex)
        features.AddUnique(feature);
      else
        features.Append(feature);
    }
}

// The first feature that isn't null speaks for the whole chain, so a mixed chain shows only that
// one's type.
CflFeatureType CflChain::GetFeatureType() const {
  for (const CflFeature* feature : GetFeatures())
    if (feature) return feature->GetType();
  return CflFeatureType::None;
}

AFREntList<FRFACE> CflChain::GetFeatureFaces() const {
  AFREntList<FRFACE> faces;
  for (const CflFeatureData* topology : TopologiesOf(GetFeatures()))
    if (!topology->GetFace().isNULL()) faces.AddUnique(topology->GetFace());
  return faces;
}

AFREntList<FRFACE> CflChain::GetSupportFaces() const {
  AFREntList<FRFACE> faces;
  for (const CflFeatureData* topology : TopologiesOf(GetFeatures()))
    faces.AddUniqueList(topology->GetSpringFaces1()).AddUniqueList(topology->GetSpringFaces2());
  return faces;
}

AFREntList<FRFACE> CflChain::GetOtherFaces() const {
  AFREntList<FRFACE> faces;
  for (const CflLeafChain* leaf : GetLeafChains()) faces.AddUniqueList(leaf->GetOtherFaceList());
  return faces;
}

// ---- relations

AFRList<CflChain*> CflChain::RelatedChains(Relation relation) {
  AFRList<CflChain*> chains;
  for (const CflFeature* feature : GetFeatures())
    for (const CflFeature* related : (feature->*relation)())
      if (related && related->GetChain()) chains.AddUnique(related->GetChain()->GetRootChain());
  // Features of one group may relate to each other, which leads back to the group itself. If A and
  // B stand in group G and a feature of A rests on one of B, the loop finds G, and it is dropped
  // here.
  chains.Remove(GetRootChain());
  return chains;
}

AFRList<CflChain*> CflChain::GetChildChains() {
  return RelatedChains(&CflFeature::GetChildFeatures);
}
AFRList<CflChain*> CflChain::GetParentChains() {
  return RelatedChains(&CflFeature::GetParentFeatures);
}
AFRList<CflChain*> CflChain::GetCrossChains() {
  return RelatedChains(&CflFeature::GetCrossFeatures);
}
AFRList<CflChain*> CflChain::GetMitterChains() {
  return RelatedChains(&CflFeature::GetMitterFeatures);
}

namespace {

/// Everything that can be reached. In a cycle that is the starting chain too.
AFRList<CflChain*> Closure(AFRList<CflChain*> chains, AFRList<CflChain*> (CflChain::*related)()) {
  // The list grows while it is walked, so Count() must be read in each round and an iterator
  // wouldn't do. Adding only what is new ends the walk in a cycle: if A and B are each other's
  // children, a start at A has {B}, gains A, and then finds nothing more.
  for (int i = 0; i < chains.Count(); ++i)
    if (chains[i]) chains.AddUniqueList((chains[i]->*related)());
  return chains;
}

// Gives the leaf chains themselves, not their roots. Unlike RelatedChains() it doesn't drop the
// asking chain, which appears in its own result when its features relate to each other.
AFRList<CflLeafChain*> RelatedLeaves(const AFRList<CflFeature*>& features,
                                     AFRList<CflFeature*> (CflFeature::*relation)() const) {
  AFRList<CflLeafChain*> leaves;
  for (const CflFeature* feature : features)
    for (const CflFeature* related : (feature->*relation)())
      if (related && related->GetChain()) leaves.AddUnique(related->GetChain());
  return leaves;
}

}  // namespace

AFRList<CflChain*> CflChain::GetChildChainsRecursive() {
  return Closure(GetChildChains(), &CflChain::GetChildChains);
}
AFRList<CflChain*> CflChain::GetParentChainsRecursive() {
  return Closure(GetParentChains(), &CflChain::GetParentChains);
}

AFRList<CflLeafChain*> CflLeafChain::GetChildLeaves() const {
  return RelatedLeaves(GetFeatures(), &CflFeature::GetChildFeatures);
}
AFRList<CflLeafChain*> CflLeafChain::GetParentLeaves() const {
  return RelatedLeaves(GetFeatures(), &CflFeature::GetParentFeatures);
}
AFRList<CflLeafChain*> CflLeafChain::GetCrossLeaves() const {
  return RelatedLeaves(GetFeatures(), &CflFeature::GetCrossFeatures);
}
AFRList<CflLeafChain*> CflLeafChain::GetMitterLeaves() const {
  return RelatedLeaves(GetFeatures(), &CflFeature::GetMitterFeatures);
}

void CflLeafChain::AddFeature(CflFeature* feature) {
  if (!feature) return;
  m_features.AddUnique(feature);
  // GetChain() names a single leaf chain, although a vertex blend can stand in several. Relations
  // to the feature are traced through that one.
  feature->SetChain(this);
}

// ---- suppressed state

int CflChain::IsSuppressed() const {
  // Any stored value but -1 settles the answer. Without one, a single unsuppressed feature is
  // enough for 0, and a chain without features counts as suppressed.
  if (m_suppressed != -1) return m_suppressed > 0;
  for (const CflFeature* feature : GetFeatures())
    if (feature && !feature->IsSuppressed()) return 0;
  return 1;
}

void CflChain::SetSuppressed(int suppressed) {
  // Only this chain's stored value changes here. The group above and the leaf chains below keep
  // theirs, although they share the features.
  m_suppressed = suppressed;
  for (CflFeature* feature : GetFeatures())
    if (feature) feature->SetSuppressed(suppressed);
}

int CflChain::AreChildFeaturesSuppressed() const {
  // Children inside the chain don't count, since SetSuppressed() reaches them together with the
  // rest. With no children outside, the answer is 1.
  const AFRList<CflFeature*> own = GetFeatures();
  for (const CflFeature* feature : own)
    for (CflFeature* child : feature->GetChildFeatures())
      if (child && !own.Contains(child) && !child->IsSuppressed()) return 0;
  return 1;
}

// ---- upkeep after edits

namespace {

/// The supports of the nearest feature along cross relations that still has both sides.
AFREntList<FRFACE> SupportsAlongCross(const CflFeature* feature) {
  AFREntList<FRFACE> faces;
  // Neighbours are appended behind those already waiting, so nearer features are tested before
  // farther ones. In a run a-b-c where a and b lack a side, a search from a tests b, then appends
  // a and c, passes over a and returns the faces of c. The result is empty when no feature
  // qualifies.
  AFRList<CflFeature*> reached = feature->GetCrossFeatures();
  for (int i = 0; i < reached.Count(); ++i) {
    if (!reached[i] || !reached[i]->GetFeatureData()) continue;
    const CflFeatureData* topology = reached[i]->GetFeatureData();
    if (topology->GetSpringFaces1().Count() != 0 && topology->GetSpringFaces2().Count() != 0) {
      faces.AddUniqueList(topology->GetSpringFaces1());
      faces.AddUniqueList(topology->GetSpringFaces2());
      return faces;
    }
    reached.AddUniqueList(reached[i]->GetCrossFeatures());
  }
  return faces;
}

}  // namespace

void CflChain::Update() const {
  const AFRList<CflFeature*> features = GetFeatures();
  // Every topology is refreshed before a gap is filled, because SupportsAlongCross() reads the
  // sides of neighbours that may belong to this same chain.
  for (CflFeatureData* topology : TopologiesOf(features)) topology->Update();
  for (const CflFeature* feature : features) {
    if (!feature || !feature->GetFeatureData() || feature->GetTopolType() == CflTopolType::Vertex) continue;
    CflFeatureData* topology = feature->GetFeatureData();
    // The missing side is given the faces from both sides of the neighbour: from {F} and {G} it
    // gets {F, G}. When both sides are missing, only side 1 is filled.
    if (topology->GetSpringFaces1().Count() == 0)
      topology->SetSpringFaces(1, SupportsAlongCross(feature));
    else if (topology->GetSpringFaces2().Count() == 0)
      topology->SetSpringFaces(2, SupportsAlongCross(feature));
  }
}

void CflChain::UpdateSupportFaces() const {
  for (CflFeatureData* topology : TopologiesOf(GetFeatures())) topology->UpdateSupportFaces();
}
