/*
 * Gathers features into chains by following their cross features, then sorts each chain along its
 * axis. A feature's chain pointer doubles as the mark that it has been taken, so MakeChains clears
 * the pointers before it groups. The comparison finds the axis through the same pointer, which is
 * why grouping comes before ordering. Partial chains are weeded out by the wrap angle of their
 * features.
 */
#include "holes/chaining/plain_chains.h"

#include "holes/chaining/chain_order.h"

namespace {

FRUnitVector ChainAxis(const FRHoleChain& chain) {
  double axis[3];
  chain.GetFeatureChainAxis(axis);
  return FRUnitVector(axis);
}

FRPosition Middle(const FRHoleParam& param) {
  return interpolate(param.FeatureUpperMaxExtent(), param.FeatureLowerMaxExtent(), 0.5);
}

}  // namespace

HoleFeatures TakeGroup(FRHoleFeature* seed, FRHoleChain* chain) {
  HoleFeatures group;
  seed->SetChain(chain);
  group.Append(seed);
  // The group grows while this loop runs, so the list's iterators have to survive Append and reach
  // the new members. That is how features linked only through others get in.
  for (FRHoleFeature* member : group)
    for (FRHoleFeature* next : member->GetCrossFeatures()) {
      // Cross features point at each other, so without this test two neighbours would append one
      // another for ever.
      if (!next || next->GetChain()) continue;
      next->SetChain(chain);
      group.Append(next);
    }
  return group;
}

void OrderChain(FRHoleChain& chain, CompareHoleFeatures compare) {
  HoleFeatures features = chain.GetFeatures();
  if (!features[0] || !features[0]->GetParam()) return;
  double axis[3];
  features[0]->GetParam()->GetAxis(axis);
  // The axis has to be set before the sort, since the comparison reads it from the chain. It comes
  // from the feature that is first before sorting.
  chain.SetFeatureChainAxis(axis);
  chain.SetChainType(FRChainType::None);
  if (features.Count() > 1) {
    features.Sort(compare);
    chain.SetFeatures(features);
  }
  ClassifyChain(features);
  AlignFeatureAxes(features);
  SetChainExtents(&chain);
}

int MakeChains(const HoleFeatures& features, HoleChains& chains) {
  int count = features.Count();
  // A refusal comes before the old chain pointers are cleared. A stop further down returns 1 and
  // leaves the chains made so far in the list.
  if (!afr_notify_application(FRMsg::FRHOLE_LAYER_CREATED, &count)) return 0;
  for (FRHoleFeature* feature : features)
    if (feature) feature->SetChain(nullptr);

  for (FRHoleFeature* feature : features) {
    if (!afr_notify_application(FRMsg::FRHOLE_CHAIN_FEATURE_PROCESSED, feature)) return 1;
    if (!feature || feature->GetChain()) continue;
    auto* const chain = new FRHoleChain;
    chains.Append(chain);
    chain->SetVolumeType(feature->GetVolumeType());
    chain->SetFeatures(TakeGroup(feature, chain));
    if (!afr_notify_application(FRMsg::FRHOLE_POST_CHAIN_CREATE, chain)) return 1;
  }
  return 1;
}

int FinishChains(const HoleChains& chains) {
  for (FRHoleChain* chain : chains)
    if (chain) OrderChain(*chain, CompareFeaturesAlongChainAxis);
  return 1;
}

int CompareFeaturesAlongChainAxis(const FRHoleFeature* a, const FRHoleFeature* b) {
  if (!a || !b || !a->GetParam() || !b->GetParam() || !a->GetChain()) return -1;
  // Points from b's middle to a's. With the axis along +z, a at 2 and b at 7, the product is -1
  // and the result 1: a lies before b.
  const FRUnitVector back = normalise(Middle(*a->GetParam()) - Middle(*b->GetParam()));
  return back % ChainAxis(*a->GetChain()) < 0 ? 1 : -1;
}

void OrientChainFeatureList(HoleFeatures& features) {
  const FRHoleFeature *const first = features[0], *const last = features[features.Count() - 1];
  if (features.Count() == 1 || !first || !last || !first->GetParam() || !last->GetParam()) return;
  const bool endsInMouth =
      last->GetVolumeType() == FRHoleVolumeType::Depression && last->GetEndType2() == FRHoleEndType::Convex;
  const bool startsWider = first->GetParam()->GetRadius() - FR_KERN_RESABS > last->GetParam()->GetRadius();
  if (!endsInMouth || startsWider || !first->GetChain()) return;
  const FRUnitVector along =
      normalise(last->GetParam()->FeatureUpperMaxExtent() - first->GetParam()->FeatureLowerMaxExtent());
  // Only the list is turned; the features and the chain's axis stay as they are.
  if (along % ChainAxis(*first->GetChain()) < -FR_KERN_RESABS) features.Reverse();
}

/// Partial features alone make no hole unless each of them wraps far enough around the axis.
int FRHoleChainer::MustDissolve(const FRHoleChain& chain) const {
  bool hasPartial = false, hasNarrow = false;
  for (const FRHoleFeature* feature : chain.GetFeatures()) {
    if (!feature) continue;
    // One full feature is enough to keep the whole chain.
    if (!feature->IsPartial()) return 0;
    hasPartial = true;
    const FRHoleParam* param = feature->GetParam();
    // The added tolerance makes a wrap of exactly the limit count as too narrow.
    hasNarrow |= param && param->GetWrapAngle() < m_controls.GetAngleOfWrap() + FR_RESABS;
  }
  return hasPartial && (hasNarrow || m_controls.GetPartialHoleFlag() == 0);
}

void FRHoleChainer::RemovePartialChains(HoleChains& chains) const {
  HoleChains partial;
  for (FRHoleChain* chain : chains)
    if (chain && MustDissolve(*chain)) partial.Append(chain);
  DissolveChains(chains, partial);
}
