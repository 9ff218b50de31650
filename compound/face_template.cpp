/*
 * Turns a set of faces into a hole word, provided that the faces are connected and that
 * recognition on just them yields one chain with exactly these faces. The holes of that chain then
 * form the run that is spelled through TXQvbInfoInterface.
 */
#include "compound/face_template.h"

#include "compound/chain_holes.h"
#include "fr/topology.h"

namespace {

bool AreConnected(const AFREntList<FRFACE>& faces) {
  AFRList<FRRegion*> regions;
  const int made = CreateRegions(faces, regions);
  const int count = regions.Count();
  // Only the count matters, so the regions go at once, even when making them failed.
  DeleteRegions(regions);
  return made && count == 1;
}

/// The holes of some faces and no others; they live as long as this.
class PickedHoles {
 public:
  explicit PickedHoles(const AFREntList<FRFACE>& faces) {
    FRHoleInteractiveControls onlyThese;
    onlyThese.SetLocalPropagation(QvbLocalPropagation::None);
    onlyThese.SetIncludeNeighbourhoodFlag(0);
    FRHoleRecognizeLocalFeatures(faces, m_features, FRHoleRecognizerControls(), onlyThese);
    FRHoleChainFeatures(m_features, m_chains, FRHoleChainerControls());
  }
  ~PickedHoles() {
    // Chains go before the features they were made from.
    FRHoleDeleteChains(m_chains);
    FRHoleDeleteFeatures(m_features);
  }
  PickedHoles(const PickedHoles&) = delete;
  PickedHoles& operator=(const PickedHoles&) = delete;

  const AFRList<FRHoleChain*>& Chains() const { return m_chains; }

 private:
  AFRList<FRHoleFeature*> m_features;
  AFRList<FRHoleChain*> m_chains;
};

bool HasExactly(const FRHoleChain& chain, const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> own;
  chain.GetFeatureFaces(own, 0);
  // Equal counts rule out extra faces, which ContainsAll alone would let through.
  return own.Count() == faces.Count() && own.ContainsAll(faces);
}

}  // namespace

bool SpellHoleWithFaces(const AFREntList<FRFACE>& faces, HoleWord& word) {
  if (!AreConnected(faces)) return false;
  const PickedHoles holes(faces);
  if (holes.Chains().Count() != 1) return false;
  FRHoleChain* chain = holes.Chains()[0];
  if (!chain || !HasExactly(*chain, faces)) return false;

  // The interface points into holes, which has to live until the word is spelled.
  TXQvbInfoInterface info(&holes.Chains());
  AFR_Lin_List chains, run;
  chains.push(chain);
  for (FRHoleFeature* hole : chain->GetFeatures()) run.push(hole);
  return SpellConnectedHoles(info, chains, run, nullptr, false, word);
}
