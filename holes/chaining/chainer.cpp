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

int FRHoleChainer::CreateLayers(const HoleFeatures& features, AFRList<FRHoleLayer*>& layers) const {
  HoleFeatures work = features;
  FilterToroidalFeatures(work);
  HoleFeatures related;
  for (FRHoleFeature* feature : work) {
    const bool isLeftOut = m_controls.GetPartialHoleFlag() == 0 && feature && feature->IsPartial() == 1;
    if (!isLeftOut) related.Append(feature);
  }
  BuildFeatureRelations(related);

  HoleChains chains;
  if (m_controls.GetAllowMixedChainsFlag() != 1) {
    MakeChains(related, chains);
    FinishChains(chains);
    ApplySetupDirection(chains);
  } else if (m_controls.GetChainRevolveFlag() != 1) {
    MakeMixedChains(related, chains);
  }
  RemovePartialChains(chains);
  layers = MakeLayers(chains);
  for (FRHoleLayer* layer : layers) chains.RemoveList(layer->GetChains());
  DissolveChains(chains, HoleChains(chains));  // nobody would end those that a host left without a layer
  return 1;
}
