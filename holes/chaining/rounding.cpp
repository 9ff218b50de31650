/*
 * Rounds the measured values of chains and features in place with whatever function the caller
 * passes in. Tables pair each getter with its setter, so that one loop can read, round and write
 * back all values of a kind. Values that exist only in some shapes, such as the draft angle, are
 * handled apart, before the common ones.
 */
#include "holes/chaining/rounding.h"
#include "holes/model/feature_kinds.h"

#include <cmath>

namespace {

template <class Object>
struct PointOf {
  void (Object::*get)(double[3]) const;
  void (Object::*set)(const double[3]);
};
template <class Object>
struct NumberOf {
  double (Object::*get)() const;
  void (Object::*set)(double);
};

// A further point of the chain needs only another row here.
const PointOf<FRHoleChain> kChainPoints[] = {
    {&FRHoleChain::GetChainLowerMaxExtent, &FRHoleChain::SetChainLowerMaxExtent},
    {&FRHoleChain::GetChainUpperMaxExtent, &FRHoleChain::SetChainUpperMaxExtent},
    {&FRHoleChain::GetFeatureChainAxis, &FRHoleChain::SetFeatureChainAxis},
};
const PointOf<FRHoleParam> kPoints[] = {
    {&FRHoleParam::GetFeatureUpperMaxExtent, &FRHoleParam::SetFeatureUpperMaxExtent},
    {&FRHoleParam::GetFeatureLowerMaxExtent, &FRHoleParam::SetFeatureLowerMaxExtent},
    {&FRHoleParam::GetFirstEndMaxExtent, &FRHoleParam::SetFirstEndMaxExtent},
    {&FRHoleParam::GetFirstEndMinExtent, &FRHoleParam::SetFirstEndMinExtent},
    {&FRHoleParam::GetSecondEndMaxExtent, &FRHoleParam::SetSecondEndMaxExtent},
    {&FRHoleParam::GetSecondEndMinExtent, &FRHoleParam::SetSecondEndMinExtent},
    {&FRHoleParam::GetAxis, &FRHoleParam::SetAxis},
    {&FRHoleParam::GetAxisPostion, &FRHoleParam::SetAxisPostion},
};
const NumberOf<FRHoleParam> kNumbers[] = {
    {&FRHoleParam::GetRadius, &FRHoleParam::SetRadius},
    {&FRHoleParam::GetDepth, &FRHoleParam::SetDepth},
    {&FRHoleParam::GetRadiusAtExtent1, &FRHoleParam::SetRadiusAtExtent1},
    {&FRHoleParam::GetRadiusAtExtent2, &FRHoleParam::SetRadiusAtExtent2},
};

template <class Object, class Get, class Set>
void RoundPoint(Object& object, Get get, Set set, const FRRounding& round) {
  double point[3];
  (object.*get)(point);
  // Each coordinate is rounded by itself: in steps of 0.5 the direction (0.6, 0.8, 0) becomes
  // (0.5, 1, 0).
  for (double& coordinate : point) coordinate = round(coordinate);
  (object.*set)(point);
}

void RoundTorus(FRHoleTorusParam& torus, const FRRounding& round) {
  torus.SetMinorRadius(round(torus.GetMinorRadius()));
  RoundPoint(torus, &FRHoleTorusParam::GetTorusCenterPoint, &FRHoleTorusParam::SetTorusCenterPoint, round);
  RoundPoint(torus, &FRHoleTorusParam::GetTorusIntermediatePoint, &FRHoleTorusParam::SetTorusIntermediatePoint, round);
  RoundPoint(torus, &FRHoleTorusParam::GetTorusEndPoint, &FRHoleTorusParam::SetTorusEndPoint, round);
}

/// Cylinders keep their draft angle of almost 0, spheres their radius. A torus works its
/// profile out from the other values, so it goes first, while they are exact.
void RoundFeature(const FRHoleFeature& feature, const FRRounding& round) {
  FRHoleParam& param = *feature.GetParam();
  const FRHoleFeatureType type = feature.GetFeatureType();
  auto* const torus = dynamic_cast<FRHoleTorusParam*>(&param);
  // The cast alone isn't enough, since spheres can have torus parameters too; the feature type
  // keeps them out.
  if (torus && IsToroidal(type)) RoundTorus(*torus, round);
  auto* const cone = dynamic_cast<FRHoleConeParam*>(&param);
  if (cone && IsConical(type)) cone->SetDraftAngle(round(cone->GetDraftAngle()));

  for (const auto& point : kPoints) RoundPoint(param, point.get, point.set, round);
  // Lengths are rounded apart from the points. In steps of 1, ends at 0.4 and 2.6 move to 0 and 3,
  // while their depth of 2.2 becomes 2.
  for (const auto& number : kNumbers) (param.*number.set)(round((param.*number.get)()));
}

}  // namespace

/// Below 1 only the fraction is rounded, which keeps the digits of large numbers.
FRRounding ToMultipleOf(double step) {
  return [step](double x) {
    // With a step of 5, 13 gives floor(2.6 + 0.5) * 5 = 15. With 0.25, 7.4 is split into 7 and
    // 0.4, and the result is 7 + 2 * 0.25 = 7.5. Floor also splits negative numbers downwards:
    // -1.3 in steps of 0.5 is -2 + 0.7 and gives -1.5. The step has to be above 0, as it divides.
    const double whole = step > 1 ? 0 : std::floor(x);
    return whole + std::floor((x - whole) / step + 0.5) * step;
  };
}

FRRounding ToWholeNumberWithin(double tolerance) {
  return [tolerance](double x) {
    const double whole = std::floor(x + 0.5);
    // With a tolerance of 0.01, 2.996 becomes 3 and 2.98 stays. A distance equal to the tolerance
    // doesn't round.
    return std::abs(x - whole) < tolerance ? whole : x;
  };
}

void RoundParameterValues(const HoleChains& chains, const FRRounding& round) {
  for (FRHoleChain* chain : chains) {
    if (!chain) continue;
    for (const auto& point : kChainPoints) RoundPoint(*chain, point.get, point.set, round);
    for (const FRHoleFeature* feature : chain->GetFeatures())
      if (feature && feature->GetParam()) RoundFeature(*feature, round);
  }
}
