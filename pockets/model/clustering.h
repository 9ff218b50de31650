#pragma once

#include "fr/pockets/cluster.h"

/// Puts pockets that are machined along one direction into clusters and links them. Takes the
/// features over: each ends in one cluster, or is deleted when it is no pocket of its own or the
/// host wants no more clusters. 0 when a null feature cut the work short.
int CreateClusters(const FRMcPocketCluster::Features& features, AFRList<FRMcPocketCluster*>& clusters);

/// Whether a feature is a pocket without others around it: it has walls, or a reason to have none.
bool StandsAlone(const FRMcPocketFeature& feature);
/// A floor without walls, such as the side of a turned groove, only carries other pockets. Those around
/// islands are to be machined themselves.
bool IsBareFloor(const FRMcPocketFeature& feature);

/// Finds the parents and children among the pockets of a cluster, and puts children first.
void LinkCluster(FRMcPocketCluster& cluster);

void Link(FRMcPocketFeature* child, FRMcPocketFeature* parent);
/// Its parents and children no longer know of the feature; its own lists stay.
void LeaveRelatives(FRMcPocketFeature* feature);

/// Orders pockets for a list's Sort: the deeper one first; on one level the older one.
int CompareFeaturesByDepth(FRMcPocketFeature* const& a, FRMcPocketFeature* const& b);
