#pragma once

#include "fr/pockets/feature.h"

/// Pockets that are machined along one axis, children before their parents. The features die with
/// FRMcPocketDeleteClusters, not with the cluster.
class FR_API FRMcPocketCluster {
 public:
  using Features = FRMcPocketFeature::Features;

  FRMcPocketCluster() = default;
  explicit FRMcPocketCluster(const double axis[3]) { SetAxis(axis); }
  virtual ~FRMcPocketCluster();

  void GetAxis(double axis[3]) const;
  void SetAxis(const double axis[3]);
  Features& GetFeatures() { return m_features; }
  void SetFeatures(const Features& features) { m_features = features; }
  /// Takes the feature from its parents and children as well, and deletes it.
  void RemoveFeature(FRMcPocketFeature* feature);

 private:
  FRVector m_axis;
  Features m_features;
};
