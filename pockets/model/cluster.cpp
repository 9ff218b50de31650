/*
 * Holds the axis of a cluster and takes single pockets out of it, together with the links that
 * other pockets have to them.
 */
#include "fr/pockets/cluster.h"

#include "pockets/model/clustering.h"

FRMcPocketCluster::~FRMcPocketCluster() = default;

void FRMcPocketCluster::GetAxis(double axis[3]) const {
  m_axis.get(axis);
}
void FRMcPocketCluster::SetAxis(const double axis[3]) {
  m_axis = FRVector(axis);
}

void FRMcPocketCluster::RemoveFeature(FRMcPocketFeature* feature) {
  if (!feature) return;
  m_features.Remove(feature);
  // Has to come before the delete, or parents and children would keep a dangling pointer.
  LeaveRelatives(feature);
  delete feature;
}

void LeaveRelatives(FRMcPocketFeature* feature) {
  for (FRMcPocketFeature* parent : feature->GetParentFeatures()) {
    if (parent) parent->RemoveChildFeature(feature);
  }
  for (FRMcPocketFeature* child : feature->GetChildFeatures()) {
    if (child) child->RemoveParentFeature(feature);
  }
}
