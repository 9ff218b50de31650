#pragma once

#include "fr/values.h"

/// What the matching of compound holes asks about holes, whatever recognised them. A hole is
/// a pointer that only the source understands; so is a chain. A group holds holes or chains
/// on one axis, a run the holes that follow one another, in reading order.
class FR_API TXHoleInfoInterface {
 public:
  /// Replaces the source; 1.
  virtual int SetCircularHoleList(void* source) = 0;
  /// A new AFR_Lin_List of the caller's; may be null.
  virtual void* GetChainList() = 0;
  virtual int GetNumberOfCircularHoles() = 0;
  /// Removes chains that stand out of the part.
  virtual int RetainDepressionHoleChains(AFR_Lin_List& chains) = 0;
  /// Filters nothing; 1 when there is a source.
  virtual int RetainSetUpAllignedHoles() = 0;
  /// Radius 1 is that of the hole's first end. A cylinder has an angle of 0.
  virtual int GetHoleParams(void* hole, FRPosition& position, FRUnitVector& axis, double& angle, double& radius2,
                            double& radius1, double& depth) = 0;
  /// Moves the next group out of the chains.
  virtual int GetCoaxialHoleList(AFR_Lin_List& chains, FRUnitVector& direction, AFR_Lin_List& group) = 0;
  /// Moves the holes connected to the group's first entry into the run. `ids` holds the
  /// feature id of each entry of the group.
  virtual int GetConnectedHoles(AFR_Lin_List& group, AFR_Lin_List& run, const int* ids, int& through, int& chainId) = 0;
  /// -1 for a hole without one.
  virtual int GetHoleFeatureID(void* hole) = 0;
  /// The direction in which to read the run, which may be turned around for it.
  virtual int GetChainDirection(AFR_Lin_List& run, FRUnitVector& axis, const FRUnitVector& given, int isGiven) = 0;
  virtual int IsChainThrough(AFR_Lin_List& run) = 0;
  virtual int IsConeAtApex(void* hole, int isLast) = 0;
  virtual int IsSpherical(void* hole) = 0;
  virtual int IsToroidal(void* hole) = 0;
  /// What the edges at the hole's two ends look like; the new array is the caller's.
  virtual int GetConvexities(const AFR_Lin_List& chains, void* hole, int** codes, int* count);

 protected:
  ~TXHoleInfoInterface() = default;
};
