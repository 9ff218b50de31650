/*
 * Builds chains one seed at a time: a feature without a chain brings its group, BuildMixedChain
 * orders it and FinishMixedChain decides what becomes of it. A feature's chain pointer doubles as
 * the sign that it is taken. It is therefore cleared for all features at the start and for freed
 * ones after each round, while rejected and dropped chains stay alive until the loop is over.
 */
#include <memory>
#include <vector>

#include "holes/chaining/boss_attachment.h"
#include "holes/chaining/chain_order.h"
#include "holes/chaining/contact.h"
#include "holes/chaining/mixed_finishing.h"
#include "holes/chaining/plain_chains.h"

// Chains that may hold holes, bosses and mixed features: a collar on a shaft, a boss with a
// bore. The holes of a group are ordered first; the bosses then join where they touch.

namespace {

/// Makes a mixed feature's axis run from its end 2 to its end 1.
void OrientMixedFeature(FRHoleFeature& feature) {
  if (!feature.GetParam() || !feature.GetEndCoedges1().Count() || !feature.GetEndCoedges2().Count()) return;
  FRHoleParam& param = *feature.GetParam();
  const FRPosition upper = param.FeatureUpperMaxExtent(), lower = param.FeatureLowerMaxExtent();
  const FRPosition middle2 = MOD_COEDGE(feature.GetEndCoedges2()[0]).mid_pos();
  const FRPosition foot2 = middle2.project(param.AxisPostion(), param.Axis());
  FRPosition otherEnd = MOD_COEDGE(feature.GetEndCoedges1()[0]).mid_pos();
  // If end 2 stands at one extent, the other extent is a surer direction than the middle of the
  // coedge at end 1. With axis +z, extents 0 and 10 and end 2 at 10, the other end is 0, the
  // product is negative and the axis is turned.
  if (foot2 == lower) {
    otherEnd = upper;
  } else if (foot2 == upper) {
    otherEnd = lower;
  }
  // Directions square to the axis, within the tolerance, tell nothing and leave it as it is.
  if (otherEnd == middle2 || normalise(otherEnd - middle2) % param.Axis() >= -FR_RESABS) return;
  TurnAxis(param);
}

HoleFeatures TakeBosses(HoleFeatures& group) {
  HoleFeatures bosses;
  for (FRHoleFeature* feature : group)
    if (feature && feature->GetVolumeType() == FRHoleVolumeType::Protrusion) bosses.Append(feature);
  // Taken out only after the loop, which would otherwise walk a list that changes.
  group.RemoveList(bosses);
  return bosses;
}

/// Chains that came to nothing. Their features count as taken until the run ends, so that
/// none of them seeds the same chain again.
class DroppedChains {
 public:
  DroppedChains() = default;
  DroppedChains(const DroppedChains&) = delete;
  DroppedChains& operator=(const DroppedChains&) = delete;
  ~DroppedChains() {
    // Runs before the members are destroyed, so the features let go of the chains before these are
    // deleted.
    for (FRHoleFeature* feature : m_features) feature->SetChain(nullptr);
  }
  void Drop(std::unique_ptr<FRHoleChain> chain, const HoleFeatures& group) {
    // Only features that still point to this chain are noted; the others aren't this chain's to
    // reset.
    for (FRHoleFeature* feature : group)
      if (feature->GetChain() == chain.get()) m_features.Append(feature);
    m_chains.push_back(std::move(chain));
  }

 private:
  std::vector<std::unique_ptr<FRHoleChain>> m_chains;
  HoleFeatures m_features;
};

}  // namespace

int FRHoleChainer::BuildMixedChain(FRHoleChain& chain, HoleFeatures group, HoleFeatures& freed,
                                   HoleFeatures& leftover) const {
  HoleFeatures bosses = TakeBosses(group);
  if (group.Count() == 0) {
    if (m_controls.GetAllowBossChainsFlag() != 1) {
      // These bosses take part in no chain. MakeMixedChains detaches them from related features
      // once its loop is over.
      leftover.AddList(bosses);
      return 0;
    }
    // Without holes the bosses themselves become the group. Emptying their list keeps them from
    // being added a second time below.
    group = std::exchange(bosses, {});
  }
  const auto isMixed = [](const FRHoleFeature* feature) { return feature->GetVolumeType() == FRHoleVolumeType::Mixed; };
  const bool hasMixed = std::any_of(group.begin(), group.end(), isMixed);
  if (isMixed(group[0])) OrientMixedFeature(*group[0]);
  chain.SetFeatures(group);
  OrderChain(chain, hasMixed ? CompareMixedFeaturesAlongChainAxis : CompareFeaturesAlongChainAxis);
  if (bosses.Count() > 0 || hasMixed) {
    // Has to come first: it picks the feature to start from while the bosses are still outside the
    // chain, and ChainByContact then lines up the rest from there.
    ReorderAcrossEndBoss(chain, bosses);
    ChainByContact(chain, bosses, freed);
  }
  return 1;
}

int FRHoleChainer::MakeMixedChains(const HoleFeatures& features, HoleChains& chains) const {
  int count = features.Count();
  if (!afr_notify_application(FRMsg::FRHOLE_LAYER_CREATED, &count)) return 0;
  // Pointers left from an earlier run would make the loop below skip these features as taken.
  for (FRHoleFeature* feature : features)
    if (feature) feature->SetChain(nullptr);

  DroppedChains dropped;
  HoleChains rejected;
  HoleFeatures leftover;
  for (FRHoleFeature* feature : features) {
    if (!afr_notify_application(FRMsg::FRHOLE_CHAIN_FEATURE_PROCESSED, feature)) break;
    if (!feature || feature->GetChain()) continue;
    auto chain = std::make_unique<FRHoleChain>();
    const HoleFeatures group = TakeGroup(feature, chain.get());
    HoleFeatures freed;
    const bool isBuilt = BuildMixedChain(*chain, group, freed, leftover);
    if (isBuilt) SetChainVolumeType(*chain);
    const MixedChainFate fate = isBuilt ? FinishMixedChain(*chain) : MixedChainFate::Dropped;
    int goOn = 1;
    if (fate == MixedChainFate::Dropped) {
      dropped.Drop(std::move(chain), group);
    } else if (fate == MixedChainFate::Rejected) {
      // Not deleted yet: its features go on counting as taken, so none of them seeds the same
      // group again.
      rejected.Append(chain.release());
    } else {
      if (chain->GetVolumeType() == FRHoleVolumeType::Mixed) SetMixedChainExtents(*chain);
      // In the list before the host is told, so the chain is kept even if the host stops the run
      // here.
      chains.Append(chain.get());
      goOn = afr_notify_application(FRMsg::FRHOLE_POST_CHAIN_CREATE, chain.release());
    }
    // Freed features lose their chain in any case, even before a stop. While the loop goes on they
    // can take part in a later chain.
    for (FRHoleFeature* other : freed) other->SetChain(nullptr);
    if (!goOn) break;
  }
  // Deletes the rejected chains and releases their features, which is possible now that no more
  // seeds are picked.
  DissolveChains(chains, rejected);
  DetachFeatures(leftover);
  return 1;
}
