#include <algorithm>
#include <cmath>
#include <iostream>

#include "fr/holes.h"
#include "fr/suppression.h"
#include "fr/topology.h"
#include "print.h"

namespace {

/// A cylinder in a hole that is wider than both its neighbours is a groove, printed as one.
std::vector<double> WithoutGrooves(const std::vector<double>& diameters) {
  std::vector<double> left;
  for (std::size_t i = 0; i < diameters.size(); ++i) {
    const bool isInside = i > 0 && i + 1 < diameters.size();
    if (!isInside || diameters[i] <= diameters[i - 1] || diameters[i] <= diameters[i + 1]) left.push_back(diameters[i]);
  }
  return left;
}

/// The diameters of the cylinders along the chain; of a hole without any, the rims of its cones.
std::vector<double> Diameters(const FRHoleChain& chain) {
  std::vector<double> cylinders, rims;
  for (const FRHoleFeature* feature : chain.GetFeatures()) {
    const double r1 = feature->GetParam()->GetRadiusAtExtent1(), r2 = feature->GetParam()->GetRadiusAtExtent2();
    if (std::abs(r1 - r2) < 1e-6) cylinders.push_back(2 * r1);
    for (double radius : {r2, r1})
      if (radius > 1e-6) rims.push_back(2 * radius);
  }
  if (cylinders.empty()) return rims;
  return chain.GetVolumeType() == FRHoleVolumeType::Depression ? WithoutGrooves(cylinders) : cylinders;
}

using Chains = std::vector<const FRHoleChain*>;

FRVector Axis(const FRHoleChain& chain) {
  double axis[3];
  chain.GetFeatureChainAxis(axis);
  return FRVector(axis);
}
FRPosition Lower(const FRHoleChain& chain) {
  double lower[3];
  chain.GetChainLowerMaxExtent(lower);
  return FRPosition(lower);
}
FRPosition Upper(const FRHoleChain& chain) {
  double upper[3];
  chain.GetChainUpperMaxExtent(upper);
  return FRPosition(upper);
}

bool AreInLine(const FRHoleChain& a, const FRHoleChain& b) {
  return a.GetChainType() == FRChainType::Through && b.GetChainType() == FRChainType::Through &&
         IdenticalAxis(Lower(a), Axis(a), Lower(b), Axis(b), FR_KERN_RESABS) &&
         std::abs(Diameters(a)[0] - Diameters(b)[0]) < 1e-6;
}

/// Three or more equal holes in line are one that goes through several walls: only through
/// the outer walls does a drill reach the inner ones. Two may come from either side.
std::vector<Chains> JoinedAcrossWalls(Chains chains) {
  std::vector<Chains> joined;
  while (!chains.empty()) {
    const FRHoleChain* const first = chains.front();
    Chains row{first};
    std::copy_if(chains.begin() + 1, chains.end(), std::back_inserter(row),
                 [&](const FRHoleChain* chain) { return AreInLine(*first, *chain); });
    if (row.size() < 3) row = {first};
    const auto isTaken = [&](const FRHoleChain* chain) {
      return std::find(row.begin(), row.end(), chain) != row.end();
    };
    chains.erase(std::remove_if(chains.begin(), chains.end(), isTaken), chains.end());
    joined.push_back(row);
  }
  return joined;
}

void PrintChains(const Chains& row, const Numbering& number) {
  const FRHoleChain& first = *row.front();
  const FRVector axis = Axis(first);
  AFREntList<FRFACE> faces;
  FRPosition start = Lower(first), end = Upper(first);
  for (const FRHoleChain* chain : row) {
    chain->GetFeatureFaces(faces, 0);
    for (const FRPosition& point : {Lower(*chain), Upper(*chain)}) {
      if ((point - start) % axis < 0) start = point;
      if ((point - end) % axis > 0) end = point;
    }
  }
  std::cout << (first.GetVolumeType() == FRHoleVolumeType::Protrusion ? "boss" : "hole") << " faces=" << number(faces)
            << " diameters=";
  const char* comma = "";
  for (double diameter : Diameters(first)) {
    std::cout << comma << diameter;
    comma = ",";
  }
  std::cout << " depth=" << start.distance(end) << " through=" << (first.GetChainType() == FRChainType::Through)
            << " axis=" << Text(-axis) << " at=" << Text(start - FRPosition()) << '\n';
}

FROutcome PrintChains(const FRBODY& body, const Numbering& number, FRHoleVolumeType type) {
  FRHoleRecognizerControls controls;
  controls.SetRecognizeBossFlag(type == FRHoleVolumeType::Protrusion);
  AFRList<FRHoleFeature*> features;
  AFRList<FRHoleChain*> chains;
  FROutcome outcome = FRHoleRecognizeFeatures(body, features, controls);
  if (outcome.ok()) outcome = FRHoleChainFeatures(features, chains, FRHoleChainerControls());
  Chains wanted;
  for (const FRHoleChain* chain : chains)
    if (chain->GetVolumeType() == type) wanted.push_back(chain);
  for (const Chains& row : JoinedAcrossWalls(wanted)) PrintChains(row, number);
  FRHoleDeleteChains(chains);
  FRHoleDeleteFeatures(features);
  return outcome;
}

/// Holes, or round bosses.
void RemoveRoundFeatures(const FRBODY& body, FRHoleVolumeType type) {
  const bool is_boss = type == FRHoleVolumeType::Protrusion;
  FRHoleRecognizerControls controls;
  controls.SetRecognizeBossFlag(is_boss);
  AFRList<FRHoleFeature*> features;
  AFRList<FRHoleChain*> chains;
  FRHoleRecognizeFeatures(body, features, controls);
  FRHoleChainFeatures(features, chains, FRHoleChainerControls());
  for (const FRHoleChain* chain : chains) {
    if (chain->GetVolumeType() != type) continue;
    AFREntList<FRFACE> faces;
    chain->GetFeatureFaces(faces, 0);
    FRVolumeFeature feature(faces, {}, is_boss ? FRVolumeType::protrusion : FRVolumeType::depression);
    FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls());
  }
  FRHoleDeleteChains(chains);
  FRHoleDeleteFeatures(features);
}

}  // namespace

FROutcome PrintHoles(const FRBODY& body, const Numbering& number) {
  return PrintChains(body, number, FRHoleVolumeType::Depression);
}
FROutcome PrintBosses(const FRBODY& body, const Numbering& number) {
  return PrintChains(body, number, FRHoleVolumeType::Protrusion);
}
void RemoveRoundFeatures(const FRBODY& body) {
  RemoveRoundFeatures(body, FRHoleVolumeType::Depression);
  RemoveRoundFeatures(body, FRHoleVolumeType::Protrusion);
}
