/*
 * Finds and chains a body's holes in one step, so that a test can count and measure them. Chaining
 * runs only when recognition went well, and its outcome then replaces the earlier one. The
 * measuring functions at the end read a chain without changing it.
 */
#pragma once

#include <cmath>
#include <vector>

#include "fr/holes.h"
#include "tests/solids.h"

/// The holes of a part, chained; they live as long as this.
class FoundHoles {
 public:
  explicit FoundHoles(const MOD_BODY& body, const FRHoleRecognizerControls& controls = {},
                      const FRHoleChainerControls& chaining = {}) {
    outcome = FRHoleRecognizeFeatures(body, features, controls);
    if (outcome.ok()) outcome = FRHoleChainFeatures(features, chains, chaining);
  }
  ~FoundHoles() {
    // Chains refer to features, so they go first.
    FRHoleDeleteChains(chains);
    FRHoleDeleteFeatures(features);
  }
  FoundHoles(const FoundHoles&) = delete;
  FoundHoles& operator=(const FoundHoles&) = delete;

  FROutcome outcome;
  AFRList<FRHoleFeature*> features;
  AFRList<FRHoleChain*> chains;
};

/// Both end diameters of every feature along a chain, equal neighbours once.
inline std::vector<double> Diameters(const FRHoleChain& chain) {
  std::vector<double> diameters;
  for (const FRHoleFeature* feature : chain.GetFeatures())
    for (double radius : {feature->GetParam()->GetRadiusAtExtent2(), feature->GetParam()->GetRadiusAtExtent1()}) {
      // Doubles the radius and rounds to four decimals, so that 3.00000001 gives 6 and compares
      // equal to a plain 6.
      const double rounded = std::round(2e4 * radius) / 1e4;
      if (diameters.empty() || diameters.back() != rounded) diameters.push_back(rounded);
    }
  return diameters;
}

inline double Depth(const FRHoleChain& chain) {
  double lower[3], upper[3];
  chain.GetChainLowerMaxExtent(lower);
  chain.GetChainUpperMaxExtent(upper);
  return FRPosition(lower).distance(FRPosition(upper));
}
