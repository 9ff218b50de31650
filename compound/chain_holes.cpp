/*
 * Answers the questions about holes from ready-made chains, where the holes are already grouped,
 * so the answers are read off the chain or the hole. Each chain becomes a group of its own, and
 * GetConnectedHoles then unpacks the group into a run of holes. The lists hold plain void
 * pointers: up to that step an entry is a chain, after it a hole, and mixing the two up breaks the
 * casts.
 */
#include "compound/chain_holes.h"

#include <cmath>

namespace {

const FRHoleFeature* HoleOf(void* hole) {
  return static_cast<const FRHoleFeature*>(hole);
}

const FRHoleParam* ParamOf(void* hole) {
  return hole ? HoleOf(hole)->GetParam() : nullptr;
}

// The first hole decides for the whole chain; a null chain doesn't stand out and so is kept.
bool StandsOut(const FRHoleChain* chain) {
  const FRHoleFeature* first = chain ? chain->GetFeatures()[0] : nullptr;
  return first && first->GetVolumeType() == FRHoleVolumeType::Protrusion;
}

bool IsOneOf(void* hole, FRHoleFeatureType type, FRHoleFeatureType simplified) {
  return hole && (HoleOf(hole)->GetFeatureType() == type || HoleOf(hole)->GetFeatureType() == simplified);
}

double ConeAngle(const FRHoleFeature& hole) {
  if (hole.GetFeatureType() != FRHoleFeatureType::Cone && hole.GetFeatureType() != FRHoleFeatureType::ConeSimplified)
    return 0;
  // A cone without cone parameters gets 0, the same as a cylinder.
  const auto* cone = dynamic_cast<const FRHoleConeParam*>(hole.GetParam());
  return cone ? cone->GetDraftAngle() : 0;
}

int ConvexityCode(FRHoleEndType end) {
  switch (end) {
    case FRHoleEndType::Convex:
      return 0;
    case FRHoleEndType::Concave:
    case FRHoleEndType::Both:
      return 1;
    default:
      return 8;
  }
}

}  // namespace

int TXQvbInfoInterface::SetCircularHoleList(void* source) {
  m_chains = static_cast<const AFRList<FRHoleChain*>*>(source);
  return 1;
}

void* TXQvbInfoInterface::GetChainList() {
  // Always a new list for the caller, empty without chains; only pointers are copied into it.
  auto* list = new AFR_Lin_List;
  if (m_chains)
    for (FRHoleChain* chain : *m_chains) list->push(chain);
  return list;
}

int TXQvbInfoInterface::RetainDepressionHoleChains(AFR_Lin_List& chains) {
  if (!m_chains) return 1;
  AFR_Lin_List kept;
  for (int i = 0; i < chains.num_entry(); ++i)
    if (!StandsOut(static_cast<const FRHoleChain*>(chains[i]))) kept.push(chains[i]);
  chains = kept;
  return 1;
}

int TXQvbInfoInterface::GetHoleParams(void* hole, FRPosition& position, FRUnitVector& axis, double& angle,
                                      double& radius2, double& radius1, double& depth) {
  const FRHoleParam* param = ParamOf(hole);
  if (!param) return 0;
  position = param->AxisPostion();
  axis = param->Axis();
  angle = ConeAngle(*HoleOf(hole));
  radius2 = param->GetRadiusAtExtent2();
  radius1 = param->GetRadiusAtExtent1();
  depth = param->GetDepth();
  return 1;
}

int TXQvbInfoInterface::GetCoaxialHoleList(AFR_Lin_List& chains, FRUnitVector&, AFR_Lin_List& group) {
  // One chain at a time, with no test of axes, since a chain is already complete.
  if (chains.num_entry() > 0) group.push(chains.pop());
  return 0;
}

int TXQvbInfoInterface::GetConnectedHoles(AFR_Lin_List& group, AFR_Lin_List& run, const int*, int& through,
                                          int& chainId) {
  const auto* chain = static_cast<const FRHoleChain*>(group[0]);
  if (!chain) return 0;
  for (FRHoleFeature* hole : chain->GetFeatures())
    if (hole) run.push(hole);
  through = chain->GetChainType() == FRChainType::Through;
  chainId = chain->GetChainId();
  // The chain leaves the group only after its holes are in the run; on the failure above the group
  // is untouched.
  group.pop();
  return 1;
}

int TXQvbInfoInterface::GetChainDirection(AFR_Lin_List& run, FRUnitVector& axis, const FRUnitVector&, int) {
  const FRHoleParam* param = ParamOf(run[0]);
  if (!param) return 0;
  axis = param->Axis();
  return 1;
}

int TXQvbInfoInterface::IsChainThrough(AFR_Lin_List& run) {
  // The run holds holes and no chain, so the first hole is asked for it.
  const FRHoleChain* chain = run[0] ? HoleOf(run[0])->GetChain() : nullptr;
  return chain && chain->GetChainType() == FRChainType::Through;
}

int TXQvbInfoInterface::IsConeAtApex(void* hole, int isLast) {
  FRPosition position;
  FRUnitVector axis;
  double angle = 0, radius2 = 0, radius1 = 0, depth = 0;
  GetHoleParams(hole, position, axis, angle, radius2, radius1, depth);
  if (std::fabs(radius2) < FR_KERN_RESABS || std::fabs(radius1) < FR_KERN_RESABS) return 1;
  // Radii 5 and 2 on a last hole pass if its first end is convex; on a hole that isn't last they
  // don't.
  return hole && isLast == 1 && radius2 > radius1 && HoleOf(hole)->GetEndType1() == FRHoleEndType::Convex;
}

int TXQvbInfoInterface::IsSpherical(void* hole) {
  return IsOneOf(hole, FRHoleFeatureType::Sphere, FRHoleFeatureType::SphereSimplified);
}

int TXQvbInfoInterface::IsToroidal(void* hole) {
  return IsOneOf(hole, FRHoleFeatureType::Torus, FRHoleFeatureType::TorusSimplified);
}

int TXQvbInfoInterface::GetConvexities(const AFR_Lin_List& chains, void* hole, int** codes, int* count) {
  const auto* chain = static_cast<const FRHoleChain*>(chains[0]);
  if (!chain || !hole) return 0;
  double along[3];
  chain->GetFeatureChainAxis(along);
  const FRHoleParam* param = ParamOf(hole);
  const bool secondFirst = param && parallel(FRVector(along), param->Axis()) == 1;

  const int end1 = ConvexityCode(HoleOf(hole)->GetEndType1()), end2 = ConvexityCode(HoleOf(hole)->GetEndType2());
  // For a convex first end and a concave second one the codes are 0 and 1, and secondFirst hands
  // them out as 1, 0. The array is the caller's to free with delete[].
  if (codes) *codes = secondFirst ? new int[2]{end2, end1} : new int[2]{end1, end2};
  if (count) *count = 2;
  return 1;
}
