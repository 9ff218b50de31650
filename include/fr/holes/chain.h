#pragma once

#include "fr/holes/feature.h"

/// By the two outer ends of a chain. The more open end comes first.
enum class FRChainType {
  None = 0,
  ConvexConcave = 1,
  Closed = 2,   // both concave
  Through = 3,  // both convex
  ConvexBoth = 4,
  BothConcave = 5,
  BothBoth = 6,
};

/// Hole features that follow one another along one axis, such as counterbore, shank and
/// drill point. It owns its solid, not its features.
class FR_API FRHoleChain : public FRFeature {
 public:
  FRHoleChain() = default;
  /// The solid stays with the chain that made it.
  FRHoleChain(const FRHoleChain& other);
  FRHoleChain& operator=(const FRHoleChain& other);
  ~FRHoleChain();

  AFRList<FRHoleFeature*>& GetFeatures() { return m_features; }
  const AFRList<FRHoleFeature*>& GetFeatures() const { return m_features; }
  void SetFeatures(const AFRList<FRHoleFeature*>& features) { m_features = features; }
  int GetChainId() const { return m_id; }
  void SetChainId(int id) { m_id = id; }
  FRHoleVolumeType GetVolumeType() const { return m_volumeType; }
  void SetVolumeType(FRHoleVolumeType type) { m_volumeType = type; }
  /// Whether the chain is to be suppressed.
  int GetSuppressFlag() const { return m_suppressFlag; }
  void SetSuppressFlag(int flag) { m_suppressFlag = flag; }
  /// Whether its faces have been removed.
  int GetSuppressedFlag() const { return m_suppressed; }
  void SetSuppressedFlag(int suppressed);
  FRChainType GetChainType() const { return m_type; }
  void SetChainType(FRChainType type) { m_type = type; }
  FRBODY GetChainFeatureSolid() const { return m_solid; }
  void SetChainFeatureSolid(const FRBODY& solid) { m_solid = solid; }
  int GetIsAlongSetupFlag() const { return m_alongSetup; }
  void SetIsAlongSetupFlag(int along) { m_alongSetup = along; }

  void GetFeatureChainAxis(double axis[3]) const { m_axis.get(axis); }
  void SetFeatureChainAxis(const double axis[3]) { m_axis = FRVector(axis); }
  void GetChainUpperMaxExtent(double point[3]) const { m_upper.get(point); }
  void SetChainUpperMaxExtent(const double point[3]) { m_upper = FRPosition(point); }
  void GetChainLowerMaxExtent(double point[3]) const { m_lower.get(point); }
  void SetChainLowerMaxExtent(const double point[3]) { m_lower = FRPosition(point); }

  // Chains of the features that this chain's are related to; a null one for those without.
  AFRList<FRHoleChain*> GetParentChains() const;
  AFRList<FRHoleChain*> GetChildChains() const;
  AFRList<FRHoleChain*> GetIntersectingChains() const;
  void GetChainEndFaces1(AFREntList<FRFACE>& faces) const;
  void GetChainEndFaces2(AFREntList<FRFACE>& faces) const;
  /// Appends the faces of all features, with `withoutVirtualEnds` less their virtual end faces.
  int GetFeatureFaces(AFREntList<FRFACE>& faces, int withoutVirtualEnds) const;

 private:
  AFRList<FRHoleFeature*> m_features;
  int m_id = 0;
  FRHoleVolumeType m_volumeType = FRHoleVolumeType::None;
  int m_suppressFlag = 1;
  int m_suppressed = 0;
  FRVector m_axis;
  FRPosition m_upper, m_lower;
  FRChainType m_type = FRChainType::None;
  FRBODY m_solid;
  int m_alongSetup = 1;
};

/// Related chains that are removed together. It owns none of them.
class FR_API FRHoleLayer {
 public:
  AFRList<FRHoleChain*>& GetChains() { return m_chains; }
  void SetChains(AFRList<FRHoleChain*> chains) { m_chains = std::move(chains); }
  int GetFeatureFaces(AFREntList<FRFACE>& faces, int withoutVirtualEnds) const;
  /// The faces of the chains that are still there; none, and 0, when a chain must stay.
  int GetFeatureFacesToBeSuppressed(AFREntList<FRFACE>& faces, int withoutVirtualEnds) const;

 private:
  AFRList<FRHoleChain*> m_chains;
};

/// Chains on one axis.
class FR_API FRCoaxialChainInfo {
 public:
  AFRList<FRHoleChain*>& GetChains() { return m_chains; }
  void SetChains(const AFRList<FRHoleChain*>& chains) { m_chains = chains; }
  void GetAxis(double axis[3]) const { m_axis.get(axis); }
  void SetAxis(const double axis[3]) { m_axis = FRVector(axis); }

 private:
  AFRList<FRHoleChain*> m_chains;
  FRVector m_axis;
};

/// The two machining end points of a hole.
class FR_API FRHoleNCMcInfo {
 public:
  virtual ~FRHoleNCMcInfo();
  void GetMaxNCMcEndPoint1(double point[3]) const { m_end1.get(point); }
  void SetMaxNCMcEndPoint1(const double point[3]) { m_end1 = FRPosition(point); }
  void GetMaxNCMcEndPoint2(double point[3]) const { m_end2.get(point); }
  void SetMaxNCMcEndPoint2(const double point[3]) { m_end2 = FRPosition(point); }
  double GetDepth() const { return m_end1.distance(m_end2); }

 private:
  FRPosition m_end1, m_end2;
};
