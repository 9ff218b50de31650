/*
 * Runs the steps that lead from recognised features to chains or layers. Both entry points work on
 * a copy of the feature list, filter it and relate the features before any chain is built. The
 * controls then choose between plain chains, which are finished here, and mixed ones, which
 * MakeMixedChains finishes itself.
 */
#include "holes/chaining/chainer.h"

#include "holes/chaining/chain_order.h"
#include "holes/chaining/layers.h"
#include "holes/chaining/plain_chains.h"
#include "holes/chaining/relations.h"

int FRHoleChainer::CreateChains(const HoleFeatures& features, HoleChains& chains) const {
  HoleFeatures work = features;
  FilterToroidalFeatures(work);
  BuildFeatureRelations(work);
  if (m_controls.GetAllowMixedChainsFlag() == 1) {
    MakeMixedChains(work, chains);
  } else {
    MakeChains(work, chains);
    FinishChains(chains);
  }
  ResolveIntersections(chains);
  RemovePartialChains(chains);
  return 1;
}

namespace {

/// Chains that are in no layer yet. Nobody else would end those that never get into one, as when the host stops.
struct LooseChains : HoleChains {
  LooseChains() = default;
  LooseChains(const LooseChains&) = delete;
  LooseChains& operator=(const LooseChains&) = delete;
  // Passes a copy of the list, because DissolveChains takes entries out of the first list while it
  // walks the second.
  ~LooseChains() { DissolveChains(*this, HoleChains(*this)); }
};

}  // namespace

int FRHoleChainer::CreateLayers(const HoleFeatures& features, AFRList<FRHoleLayer*>& layers) const {
  HoleFeatures work = features;
  FilterToroidalFeatures(work);
  HoleFeatures related;
  for (FRHoleFeature* feature : work) {
    // Partial features are left out before relations are built, so that no other feature is
    // related to them. Null entries stay in.
    const bool isLeftOut = m_controls.GetPartialHoleFlag() == 0 && feature && feature->IsPartial() == 1;
    if (!isLeftOut) related.Append(feature);
  }
  BuildFeatureRelations(related);

  LooseChains chains;
  if (m_controls.GetAllowMixedChainsFlag() != 1) {
    MakeChains(related, chains);
    FinishChains(chains);
    ApplySetupDirection(chains);
  } else if (m_controls.GetChainRevolveFlag() != 1) {
    MakeMixedChains(related, chains);
  }
  RemovePartialChains(chains);
  MakeLayers(chains, layers);
  return 1;
}
