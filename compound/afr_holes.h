/*
 * Declares the hole source for feature sets: it keeps only a pointer to the set, and all that
 * links holes into groups and runs lives in the lists that the caller passes through its methods.
 */
#pragma once

#include "fr/afr/feature_set.h"
#include "fr/compound/hole_info.h"

/// Round holes of an automatic recognition. Every hole (AFS) is a chain by itself; which of
/// them belong together is worked out here.
class TXAFRHoleInfoInterface final : public TXHoleInfoInterface {
 public:
  explicit TXAFRHoleInfoInterface(const FEAT_SET* set) : m_set(set) {}

  int SetCircularHoleList(void* source) override;
  void* GetChainList() override;
  int GetNumberOfCircularHoles() override { return m_set ? m_set->num_feat() : 0; }
  int RetainDepressionHoleChains(AFR_Lin_List& chains) override;
  int RetainSetUpAllignedHoles() override { return m_set != nullptr; }
  int GetHoleParams(void* hole, FRPosition& position, FRUnitVector& axis, double& angle, double& radius2,
                    double& radius1, double& depth) override;
  int GetCoaxialHoleList(AFR_Lin_List& chains, FRUnitVector& direction, AFR_Lin_List& group) override;
  int GetConnectedHoles(AFR_Lin_List& group, AFR_Lin_List& run, const int* ids, int& through, int& chainId) override;
  int GetHoleFeatureID(void* hole) override;
  int GetChainDirection(AFR_Lin_List& run, FRUnitVector& axis, const FRUnitVector& given, int isGiven) override;
  int IsChainThrough(AFR_Lin_List& run) override;
  int IsConeAtApex(void* hole, int isLast) override;
  // A wall is measured as a cylinder or a cone, so these two shapes can't come up.
  int IsSpherical(void*) override { return 0; }
  int IsToroidal(void*) override { return 0; }

 private:
  // Not owned, and may be null, which the methods that read it check first.
  const FEAT_SET* m_set;
};
