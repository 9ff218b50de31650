#pragma once

#include "fr/holes.h"

using HoleFeatures = AFRList<FRHoleFeature*>;
using HoleChains = AFRList<FRHoleChain*>;

/// Turns recognised hole features into chains, which follow one axis each, or into layers of
/// chains that lean on one another. The features stay the caller's: chains point to them.
class FRHoleChainer {
 public:
  FRHoleChainer() = default;
  explicit FRHoleChainer(const FRHoleChainerControls& controls) : m_controls(controls) {}

  int CreateChains(const HoleFeatures& features, HoleChains& chains) const;
  int CreateLayers(const HoleFeatures& features, AFRList<FRHoleLayer*>& layers) const;

 private:
  int AreFeaturesCoaxial(const FRHoleFeature* f, const FRHoleFeature* g) const;
  void RelateAcrossEnds(FRHoleFeature& feature) const;
  int BuildFeatureRelations(const HoleFeatures& features) const;

  int MustDissolve(const FRHoleChain& chain) const;
  void RemovePartialChains(HoleChains& chains) const;
  void ApplySetupDirection(HoleChains& chains) const;

  int MakeMixedChains(const HoleFeatures& features, HoleChains& chains) const;
  int BuildMixedChain(FRHoleChain& chain, HoleFeatures group, HoleFeatures& freed, HoleFeatures& leftover) const;

  const FRHoleChainerControls m_controls;
};
