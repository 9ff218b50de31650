/*
 * Gives an ordered chain its type, direction and extents, and takes chains apart again. The
 * outermost features decide type and extents, where a bevel beside another feature is passed over.
 * Turning a chain negates its axis and reverses its list in one go, so that the two keep agreeing.
 * Features point to their chain and to related features, so dissolving has to clear these pointers
 * as well as delete the chain.
 */
#include "holes/chaining/chain_order.h"

#include <algorithm>

#include "holes/model/feature_kinds.h"
#include "holes/model/reverse_feature.h"

namespace {

/// Both ends of a bevel lie between those of the other feature.
bool IsBevelBeside(const FRHoleFeature* feature, const FRHoleFeature* other) {
  if (!feature || !other || !feature->GetParam() || !other->GetParam()) return false;
  if (!IsConical(feature->GetFeatureType())) return false;
  const FRPosition lower = other->GetParam()->FeatureLowerMaxExtent(),
                   upper = other->GetParam()->FeatureUpperMaxExtent();
  // Seen from a point between the extents, they lie in opposite directions, which makes the
  // product negative. With extents at 0 and 10 on the axis, 4 gives 1 * -1 = -1 and lies between,
  // while 12 gives 1 * 1 = 1 and doesn't.
  const auto isBetween = [&](const FRPosition& end) { return normalise(end - lower) % normalise(end - upper) < 0; };
  return isBetween(feature->GetParam()->FeatureLowerMaxExtent()) &&
         isBetween(feature->GetParam()->FeatureUpperMaxExtent());
}

/// Those at which a chain may end. Where a mouth lies partly lower, as at a step, a bevel around that part lies beside
/// the wall.
HoleFeatures OuterFeatures(const HoleFeatures& features) {
  // Null entries pass through, since IsBevelBeside answers false for them. Callers therefore have
  // to test the first and last entry.
  HoleFeatures outer;
  for (FRHoleFeature* feature : features)
    if (std::none_of(features.begin(), features.end(),
                     [&](const FRHoleFeature* other) { return IsBevelBeside(feature, other); }))
      outer.Append(feature);
  return outer;
}

bool HasOnlySecondUptoFace(const FRHoleFeature& first, const FRHoleFeature& last) {
  FRFACE face;
  return last.GetEnd2UptoFace(face) && !first.GetEnd1UptoFace(face);
}

/// A chain with two equal ends starts at the wider one.
void OrientEqualEndChain(FRHoleFeature& first, FRHoleFeature& last, bool turnFirst, bool turnLast) {
  double firstRadius = first.GetParam()->GetRadius(), lastRadius = last.GetParam()->GetRadius();
  if (IsConical(first.GetFeatureType())) {
    // Has to come before the radius is read: extent 2 is taken for the chain's start, which holds
    // only once the cone runs along the chain. The same goes for extent 1 of the last feature
    // below.
    if (turnFirst) ReverseFRHoleFeature(&first);
    firstRadius = first.GetParam()->GetRadiusAtExtent2();
  }
  if (IsConical(last.GetFeatureType())) {
    if (turnLast) ReverseFRHoleFeature(&last);
    lastRadius = last.GetParam()->GetRadiusAtExtent1();
  }
  FRHoleChain* const chain = first.GetChain();
  // Here first and last are the same feature, and equal radii can't tell a start from an end. The
  // up-to faces decide instead: a face known only at end 2 turns the chain.
  const bool isSingleCylinder = chain->GetFeatures().Count() == 1 && std::abs(firstRadius - lastRadius) < FR_RESABS;
  // Radii 3 at the start and 5 at the end turn the chain. Radii equal within the tolerance leave
  // it alone.
  const bool turn = isSingleCylinder ? HasOnlySecondUptoFace(first, last) : firstRadius + FR_KERN_RESABS < lastRadius;
  if (turn) ReverseChain(chain);
}

FRChainType TypeOfEqualEnds(FRHoleEndType end) {
  if (end == FRHoleEndType::Convex) return FRChainType::Through;
  return end == FRHoleEndType::Concave ? FRChainType::Closed : FRChainType::BothBoth;
}

struct EndPair {
  FRHoleEndType start, end;
  FRChainType type;
};
// Each pair of different kinds stands here in one direction only. A chain found the other way
// round is turned to fit its row.
const EndPair kUnequalEnds[] = {
    {FRHoleEndType::Convex, FRHoleEndType::Concave, FRChainType::ConvexConcave},
    {FRHoleEndType::Convex, FRHoleEndType::Both, FRChainType::ConvexBoth},
    {FRHoleEndType::Both, FRHoleEndType::Concave, FRChainType::BothConcave},
};

}  // namespace

int ClassifyChain(const HoleFeatures& features) {
  const HoleFeatures outer = OuterFeatures(features);
  FRHoleFeature *const first = outer[0], *const last = outer[outer.Count() - 1];
  if (!first || !last || !first->GetParam() || !last->GetParam() || !first->GetChain()) return 0;
  FRHoleChain* const chain = first->GetChain();
  double axis[3];
  chain->GetFeatureChainAxis(axis);
  const bool turnFirst = first->GetParam()->Axis() != FRVector(axis);
  const bool turnLast = last->GetParam()->Axis() != FRVector(axis);
  // A feature that runs against the chain shows its ends in exchanged roles, so its end 1 is where
  // the chain starts.
  const FRHoleEndType start = turnFirst ? first->GetEndType1() : first->GetEndType2();
  const FRHoleEndType end = turnLast ? last->GetEndType2() : last->GetEndType1();

  if (start == end) {
    OrientEqualEndChain(*first, *last, turnFirst, turnLast);
    chain->SetChainType(TypeOfEqualEnds(start));
    return 1;
  }
  // At most one row fits, as start and end differ. Concave at the start and Convex at the end
  // match the first row backwards: the chain is turned and becomes ConvexConcave. Ends that match
  // no row leave the type as it was, and the answer is still 1.
  for (const EndPair& pair : kUnequalEnds) {
    const bool runsBack = pair.start == end && pair.end == start;
    if (!runsBack && !(pair.start == start && pair.end == end)) continue;
    if (runsBack) ReverseChain(chain);
    chain->SetChainType(pair.type);
  }
  return 1;
}

void TurnAxis(FRHoleChain& chain) {
  double axis[3];
  chain.GetFeatureChainAxis(axis);
  // The axis is negated in a local copy, so it only takes effect through the setter below.
  for (double& coordinate : axis) coordinate = -coordinate;
  chain.SetFeatureChainAxis(axis);
}

int ReverseChain(FRHoleChain* chain) {
  if (!chain) return 0;
  TurnAxis(*chain);
  chain->GetFeatures().Reverse();
  return 1;
}

int AlignFeatureAxes(const HoleFeatures& features) {
  if (!features[0] || !features[0]->GetChain()) return 0;
  double axis[3];
  features[0]->GetChain()->GetFeatureChainAxis(axis);
  for (FRHoleFeature* feature : features)
    if (feature && feature->GetParam() && feature->GetParam()->Axis() != FRVector(axis)) ReverseFRHoleFeature(feature);
  return 1;
}

int SetChainExtents(FRHoleChain* chain) {
  if (!chain) return 0;
  const HoleFeatures outer = OuterFeatures(chain->GetFeatures());
  const FRHoleFeature *const first = outer[0], *const last = outer[outer.Count() - 1];
  if (!first || !last || !first->GetParam() || !last->GetParam()) return 0;
  double lower[3], upper[3];
  // The lower extent of the first feature and the upper one of the last are the chain's outer ends
  // only if both run along its axis. Features therefore have to be aligned before this is called.
  first->GetParam()->GetFeatureLowerMaxExtent(lower);
  last->GetParam()->GetFeatureUpperMaxExtent(upper);
  chain->SetChainLowerMaxExtent(lower);
  chain->SetChainUpperMaxExtent(upper);
  return 1;
}

void DissolveChains(HoleChains& chains, const HoleChains& gone) {
  HoleFeatures features;
  for (FRHoleChain* chain : gone) {
    if (!chain) continue;
    chains.Remove(chain);
    // The features are collected while the chain still exists, since its list goes with it. A
    // feature named by several chains is taken once.
    features.AddUniqueList(chain->GetFeatures());
    delete chain;
  }
  DetachFeatures(features);
  // The features still point to the deleted chains until this loop clears them.
  for (FRHoleFeature* feature : features)
    if (feature) feature->SetChain(nullptr);
}

void DetachFeatures(const HoleFeatures& features) {
  const auto forget = [](const HoleFeatures& partners, void (FRHoleFeature::*remove)(FRHoleFeature*),
                         FRHoleFeature* feature) {
    // Walks a copy, so that a removal which alters the original list can't upset the loop.
    for (FRHoleFeature* partner : HoleFeatures(partners))
      if (partner) (partner->*remove)(feature);
  };
  for (FRHoleFeature* feature : features) {
    if (!feature) continue;
    forget(feature->GetCrossFeatures(), &FRHoleFeature::RemoveCrossFeature, feature);
    // Relations are kept on both sides under opposite names: a child knows this feature as its
    // parent, so that is the entry to remove there.
    forget(feature->GetChildFeatures(), &FRHoleFeature::RemoveParentFeature, feature);
    forget(feature->GetParentFeatures(), &FRHoleFeature::RemoveChildFeature, feature);
    forget(feature->GetIntersectingFeatures(), &FRHoleFeature::RemoveIntersectingFeature, feature);
  }
}
