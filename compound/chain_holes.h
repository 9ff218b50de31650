/*
 * Declares the hole source for chains that are already built: groups, runs, through state and ids
 * are read from the chains, and only the lists passed in are changed.
 */
#pragma once

#include "fr/compound/hole_info.h"
#include "fr/holes.h"

/// Holes of the hole module. A chain is an FRHoleChain and a group by itself, a hole an
/// FRHoleFeature.
class TXQvbInfoInterface final : public TXHoleInfoInterface {
 public:
  explicit TXQvbInfoInterface(const AFRList<FRHoleChain*>* chains) : m_chains(chains) {}

  int SetCircularHoleList(void* source) override;
  void* GetChainList() override;
  int GetNumberOfCircularHoles() override { return m_chains ? m_chains->Count() : 0; }
  int RetainDepressionHoleChains(AFR_Lin_List& chains) override;
  int RetainSetUpAllignedHoles() override { return m_chains != nullptr; }
  int GetHoleParams(void* hole, FRPosition& position, FRUnitVector& axis, double& angle, double& radius2,
                    double& radius1, double& depth) override;
  int GetCoaxialHoleList(AFR_Lin_List& chains, FRUnitVector& direction, AFR_Lin_List& group) override;
  int GetConnectedHoles(AFR_Lin_List& group, AFR_Lin_List& run, const int* ids, int& through, int& chainId) override;
  // These holes have no feature number here, and -1 is also what the feature set source gives for
  // a hole without a feature.
  int GetHoleFeatureID(void*) override { return -1; }
  int GetChainDirection(AFR_Lin_List& run, FRUnitVector& axis, const FRUnitVector& given, int isGiven) override;
  int IsChainThrough(AFR_Lin_List& run) override;
  int IsConeAtApex(void* hole, int isLast) override;
  int IsSpherical(void* hole) override;
  int IsToroidal(void* hole) override;
  int GetConvexities(const AFR_Lin_List& chains, void* hole, int** codes, int* count) override;

 private:
  // Not owned: the list has to outlive this object, and its chains the lists filled from it.
  const AFRList<FRHoleChain*>* m_chains;
};
