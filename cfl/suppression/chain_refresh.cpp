/*
 * Brings features up to date after a removal nearby, and puts mitred chains in a workable order.
 * RefreshFeatures recognises a cliff or variable fillet anew from its faces and takes over the
 * changed data, but only if exactly one feature comes out. OrderMitterChains works on its own and
 * changes only the order of the list, by swapping pairs of chains.
 */
#include "cfl/suppression/chain_suppressor.h"

namespace {

/// The only feature that recognition finds on the faces now; null for none or several. It lives
/// as long as the object.
class RecognisedAgain {
 public:
  explicit RecognisedAgain(const CflFeature& feature) {
    AFREntList<FRFACE> faces = feature.GetFeatureData()->GetFaceList();
    const CflInteractiveControls noSpread(CflLocalPropagation::None);
    CflRecognizeFilletsLocal(faces, m_found, nullptr, &noSpread);
  }
  ~RecognisedAgain() { CflDeleteFeatures(m_found); }
  // The destructor deletes the features that were found, so a copy would delete them a second
  // time.
  RecognisedAgain(const RecognisedAgain&) = delete;
  RecognisedAgain& operator=(const RecognisedAgain&) = delete;

  const CflFeature* Get() const { return m_found.Count() == 1 ? m_found[0] : nullptr; }

 private:
  AFRList<CflFeature*> m_found;
};

void RefreshCliffFeature(CflFeature& feature) {
  CflFeatureData& data = *feature.GetFeatureData();
  if (!data.IsCliff() || feature.GetTopolType() != CflTopolType::Edge) return;
  const RecognisedAgain again(feature);
  // An ambiguous result, or one that is still a cliff, leaves the feature as it was.
  if (!again.Get() || !again.Get()->GetFeatureData() || again.Get()->GetFeatureData()->IsCliff()) return;
  // The assignment replaces the data as a whole, so the interacting state is carried across it.
  const int interacting = data.IsInteracting();
  data = *again.Get()->GetFeatureData();
  data.SetInteracting(interacting);
}

void RefreshVariableRadiusEnds(CflFeature& feature) {
  auto* const fillet = dynamic_cast<CflVariableEdgeFillet*>(feature.GetGeom());
  if (!fillet) return;
  const RecognisedAgain again(feature);
  const auto* now = again.Get() ? dynamic_cast<const CflVariableEdgeFillet*>(again.Get()->GetGeom()) : nullptr;
  if (!now || now->GetNumSamples() == 0) return;
  // The check for zero samples above keeps the last index from becoming -1.
  double ends[] = {now->GetRadiusSamples()[0], now->GetRadiusSamples()[now->GetNumSamples() - 1]};
  const AFREntList<FRCOEDGE>&before = feature.GetFeatureData()->GetSpringCoedges1(),
        &after = again.Get()->GetFeatureData()->GetSpringCoedges1();
  // A different first spring coedge is taken to mean that the new feature runs the other way.
  // Radii found as 2 and 5 are then set as 5 and 2. If either list is empty, the order stays.
  if (before.Count() && after.Count() && !(MOD_COEDGE(before[0]) == MOD_COEDGE(after[0]))) std::swap(ends[0], ends[1]);
  fillet->SetStartEndRadiusSamples(ends);
}

// Only neighbours in the list are compared, so fewer than two springs are never broken, and a gap
// between the last and the first doesn't count.
bool IsBroken(const AFREntList<FRCOEDGE>& springs) {
  for (int i = 0; i + 1 < springs.Count(); ++i)
    if (!AreConnected(MOD_COEDGE(springs[i]).edge(), MOD_COEDGE(springs[i + 1]).edge())) return true;
  return false;
}

bool HasBrokenSprings(const CflChain& chain) {
  for (const CflFeature* feature : chain.GetFeatures()) {
    const CflFeatureData* data = feature ? feature->GetFeatureData() : nullptr;
    if (data && (IsBroken(data->GetSpringCoedges1()) || IsBroken(data->GetSpringCoedges2()))) return true;
  }
  return false;
}

// Features without geometry have no say, so a chain of nothing else counts as concave.
bool IsConcave(const CflChain& chain) {
  for (const CflFeature* feature : chain.GetFeatures())
    if (feature && feature->GetGeom() && feature->GetGeom()->GetAngleType() != CflAngleType::Concave) return false;
  return true;
}

}  // namespace

void RefreshFeatures(const CflChain& chain) {
  for (CflFeature* feature : chain.GetFeatures()) {
    if (!feature || !feature->GetFeatureData()) continue;
    // Cliffs come first, because the radius step reads the spring coedges that this may replace.
    RefreshCliffFeature(*feature);
    RefreshVariableRadiusEnds(*feature);
  }
}

void OrderMitterChains(AFRList<CflChain*>& chains) {
  std::vector<CflChain*> ordered(chains.begin(), chains.end());
  for (std::size_t j = 0; j < ordered.size(); ++j) {
    CflChain* const chain = chains[static_cast<int>(j)];
    if (!chain || !IsConcave(*chain) || HasBrokenSprings(*chain)) continue;
    const AFRList<CflChain*> mitred = chain->GetMitterChains();
    if (mitred.Count() != 1 || !HasBrokenSprings(*mitred[0])) continue;
    // The search starts at j, so a broken chain that is already ahead stays there. With A whole
    // and concave at 0 and its broken partner B at 1, the result is B, A. The next turn reads B
    // from the untouched input list and skips it as broken, so the pair isn't swapped back.
    const auto other = std::find(ordered.begin() + j, ordered.end(), mitred[0]);
    if (other == ordered.end()) continue;
    *other = chain;
    ordered[j] = mitred[0];
  }
  chains.Clear();
  for (CflChain* chain : ordered) chains.Append(chain);
}
