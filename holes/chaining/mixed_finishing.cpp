/*
 * Settles the kind, order and extents of chains in which holes and bosses may stand together.
 * FinishMixedChain makes its rejection tests before it alters anything, then works on a local copy
 * of the feature list and stores that before the chain is measured. Its tests go by the chain's
 * volume type, so SetChainVolumeType has to have run by then.
 */
#include "holes/chaining/mixed_finishing.h"

#include "holes/chaining/chain_order.h"
#include "holes/chaining/contact.h"
#include "holes/chaining/plain_chains.h"
#include "holes/recognizer/mixed_feature_param.h"

namespace {

bool StartsAsProtrusion(const FRHoleFeature& first) {
  if (first.GetVolumeType() != FRHoleVolumeType::Mixed || !first.GetParam()) return false;
  // Entry 0 of both lists is read below, so a feature with a bare end counts as not starting in a
  // protrusion.
  if (!first.GetEndCoedges1().Count() || !first.GetEndCoedges2().Count()) return false;
  // The coedge passed first picks the end that is judged: here end 2, the lower one.
  return GetMixedTypeEndVolumeType(first, MOD_COEDGE(first.GetEndCoedges2()[0]),
                                   MOD_COEDGE(first.GetEndCoedges1()[0])) == FRHoleVolumeType::Protrusion;
}

bool MustReject(const FRHoleChain& chain, const FRHoleFeature& first) {
  if (CheckChainProtrusions(&chain)) return true;
  const bool startsOpen =
      first.GetVolumeType() == FRHoleVolumeType::Depression || first.GetVolumeType() == FRHoleVolumeType::Mixed;
  return (chain.GetVolumeType() == FRHoleVolumeType::Mixed && !startsOpen) || StartsAsProtrusion(first);
}

}  // namespace

/// Mixed features alone leave the chain without a type.
void SetChainVolumeType(FRHoleChain& chain) {
  bool hasHole = false, hasBoss = false, hasMixed = false;
  for (const FRHoleFeature* feature : chain.GetFeatures()) {
    if (!feature) continue;
    hasHole |= feature->GetVolumeType() == FRHoleVolumeType::Depression;
    hasBoss |= feature->GetVolumeType() == FRHoleVolumeType::Protrusion;
    hasMixed |= feature->GetVolumeType() == FRHoleVolumeType::Mixed;
  }
  // The flags add up as 0 or 1: a hole and a mixed feature give 2, hence Mixed. Mixed features
  // alone give 1 and fall through both branches.
  if (hasHole + hasBoss + hasMixed > 1) {
    chain.SetVolumeType(FRHoleVolumeType::Mixed);
  } else if (hasHole || hasBoss) {
    chain.SetVolumeType(hasHole ? FRHoleVolumeType::Depression : FRHoleVolumeType::Protrusion);
  }
}

MixedChainFate FinishMixedChain(FRHoleChain& chain) {
  HoleFeatures features = chain.GetFeatures();
  if (features.Count() == 0) return MixedChainFate::Dropped;
  // Pure boss chains skip the rejection tests, and with them the check of the first feature.
  if (chain.GetVolumeType() != FRHoleVolumeType::Protrusion) {
    if (!features[0]) return MixedChainFate::Dropped;
    if (MustReject(chain, *features[0])) return MixedChainFate::Rejected;
  }
  OrientMixedFeaturesByContact(features);
  ClassifyChain(features);
  AlignFeatureAxes(features);
  const bool isMixed = chain.GetVolumeType() == FRHoleVolumeType::Mixed;
  if (isMixed) OrientChainFeatureList(features);
  // The turned list reaches the chain only here, and SetChainExtents gets nothing but the chain,
  // so it has to come after.
  chain.SetFeatures(features);
  SetChainExtents(&chain);

  const FRHoleFeature* const last = features[features.Count() - 1];
  const bool endsInBoss = last && (last->GetVolumeType() == FRHoleVolumeType::Protrusion ||
                                   last->GetVolumeType() == FRHoleVolumeType::Mixed);
  if (isMixed && features[0] && endsInBoss) chain.SetChainType(FRChainType::ConvexConcave);
  return MixedChainFate::Kept;
}

int SetMixedChainExtents(FRHoleChain& chain) {
  const HoleFeatures& features = chain.GetFeatures();
  // Both ends are read unchecked, so the chain needs at least one feature.
  const FRHoleFeature *const first = features[0], *const last = features[features.Count() - 1];
  if (!first || !last || !first->GetParam() || !last->GetParam()) return 0;
  const FRPosition lower = first->GetParam()->FeatureLowerMaxExtent();
  FRPosition upper = last->GetParam()->FeatureUpperMaxExtent();
  // The last feature's top stands until another one lies farther out. With tops 5, 12 and 9 from
  // the foot, the one at 12 wins; on a tie the earlier stays.
  double farthest = 0;
  for (const FRHoleFeature* feature : features) {
    if (feature == first || !feature || !feature->GetParam()) continue;
    const FRPosition top = feature->GetParam()->FeatureUpperMaxExtent();
    if (top.distance(lower) <= farthest + FR_KERN_RESABS) continue;
    upper = top;
    farthest = top.distance(lower);
  }
  double lowerPoint[3], upperPoint[3];
  lower.get(lowerPoint);
  upper.get(upperPoint);
  chain.SetChainLowerMaxExtent(lowerPoint);
  chain.SetChainUpperMaxExtent(upperPoint);
  return 1;
}
