/*
 * Fits the chains to the direction given in the controls, and does nothing when that is the null
 * vector. Chains askew to it only lose their flag; the others are turned if need be and cut where
 * they widen. The cut-off features go through MakeChains and FinishChains again. This code only
 * ever clears the flag, so it has to be set beforehand on the chains that are to count.
 */
#include "holes/chaining/chain_order.h"
#include "holes/chaining/plain_chains.h"
#include "holes/model/reverse_feature.h"

// A machining set-up reaches a hole from one side. Of a chain along the set-up it can make
// the features up to where the hole widens again; the rest becomes chains of its own.

namespace {

/// End for end, its features included.
int FlipChain(FRHoleChain* chain) {
  if (!chain) return 0;
  double upper[3], lower[3];
  // Both extents are read before either is written, as they change places.
  chain->GetChainUpperMaxExtent(upper);
  chain->GetChainLowerMaxExtent(lower);
  TurnAxis(*chain);
  chain->SetChainUpperMaxExtent(lower);
  chain->SetChainLowerMaxExtent(upper);
  chain->GetFeatures().Reverse();
  for (FRHoleFeature* feature : chain->GetFeatures())
    if (!ReverseFRHoleFeature(feature)) return 0;
  return 1;
}

/// How many features lie before the hole first widens.
int CountReachable(const HoleFeatures& features) {
  int reachable = 0;
  const FRHoleParam* before = nullptr;
  for (int i = 0; i < features.Count(); ++i) {
    const FRHoleParam* const param = features[i] ? features[i]->GetParam() : nullptr;
    if (param) {
      if (param->GetRadiusAtExtent1() - FR_RESABS > param->GetRadiusAtExtent2()) return reachable;
      // Radii of 5, 3 and 4 give 2: the third is wider than the top of the second. After an
      // unmeasured feature there is nothing to compare with, so only widening within the next one
      // counts.
      if (before && param->GetRadiusAtExtent2() - FR_RESABS > before->GetRadiusAtExtent1()) return i;
      reachable = i + 1;
    }
    before = param;
  }
  return reachable;
}

FRChainType TypeOfShortened(FRHoleEndType start, FRHoleEndType end) {
  if (start == end) {
    if (start == FRHoleEndType::Convex) return FRChainType::Through;
    return start == FRHoleEndType::Concave ? FRChainType::Closed : FRChainType::BothBoth;
  }
  // Convex to Concave, Convex to Both and Both to Concave count as open at the start. Other
  // unequal pairs, such as Concave to Convex, give None.
  const bool opens = start == FRHoleEndType::Convex || (start == FRHoleEndType::Both && end == FRHoleEndType::Concave);
  const bool isKnown = end == FRHoleEndType::Concave || end == FRHoleEndType::Both;
  return opens && isKnown ? FRChainType::BothConcave : FRChainType::None;
}

void ShortenChain(FRHoleChain& chain, int count) {
  HoleFeatures kept;
  for (int i = 0; i < count; ++i) kept.AddUnique(chain.GetFeatures()[i]);
  chain.SetFeatures(kept);
  SetChainExtents(&chain);
  // The count has to be at least 1, which the caller sees to by returning early on 0.
  const FRHoleFeature *const first = kept[0], *const last = kept[kept.Count() - 1];
  if (first && last) chain.SetChainType(TypeOfShortened(first->GetEndType2(), last->GetEndType1()));
}

void SplitChainAlongSetup(FRHoleChain& chain, int sense, HoleChains& rests) {
  const bool isThrough = chain.GetChainType() == FRChainType::Through;
  // Only a through chain can be entered from its other end, so any other that runs against the
  // set-up is left unturned.
  if (sense == -1 && !isThrough) return chain.SetIsAlongSetupFlag(0);
  if (sense == -1) FlipChain(&chain);

  // A copy, because ShortenChain replaces the chain's list and the rest is still read from this
  // one.
  const HoleFeatures features = chain.GetFeatures();
  const int reachable = CountReachable(features);
  if (reachable == features.Count()) return;
  if (reachable == 0) {
    // Undoes the flip above, since nothing of the chain is reachable either way round.
    if (sense == -1) FlipChain(&chain);
    return chain.SetIsAlongSetupFlag(0);
  }
  ShortenChain(chain, reachable);
  HoleFeatures rest;
  for (int i = reachable; i < features.Count(); ++i) rest.AddUnique(features[i]);
  HoleChains made;
  // Clears the chain pointers of the rest only. The kept features still point to their chain, so
  // the new groups stop at the cut even though cross features lead over it.
  MakeChains(rest, made);
  FinishChains(made);
  for (FRHoleChain* other : made) other->SetIsAlongSetupFlag(0);
  rests.AddUniqueList(made);
}

}  // namespace

void FRHoleChainer::ApplySetupDirection(HoleChains& chains) const {
  double direction[3];
  m_controls.GetSetup(direction);
  const FRUnitVector setup(direction);
  if (setup == FRNullUnitVector) return;

  HoleChains rests;
  for (FRHoleChain* chain : chains) {
    if (!chain) continue;
    double axis[3];
    chain->GetFeatureChainAxis(axis);
    const int sense = parallel(FRUnitVector(axis), setup);
    sense ? SplitChainAlongSetup(*chain, sense, rests) : chain->SetIsAlongSetupFlag(0);
  }
  // Added only after the loop, so that the rests aren't split in their turn.
  chains.AddUniqueList(rests);

  if (!m_controls.GetRejectOtherDirnsFlag()) return;
  // The rests have lost their flag, so they are dissolved here as well.
  HoleChains others;
  for (FRHoleChain* chain : chains)
    if (chain && !chain->GetIsAlongSetupFlag()) others.Append(chain);
  DissolveChains(chains, others);
}
