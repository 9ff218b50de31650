#pragma once

#include "fr/cfl.h"

// The steps between recognised features and the chains and clusters that hosts work on.

// ---- relations

/// Finds for every feature its neighbours in the list: those that continue it across an
/// end (cross) or meet it at an angle (mitter), those it rests on (parents) and those that
/// rest on it (children). Then puts the largest constant radius first.
void BuildFeatureRelations(AFRList<CflFeature*>& features);

// ---- chains

void ChainChamfils(const CflChainControls& controls, AFRList<CflFeature*>& features, AFRList<CflChain*>& chains);
/// Gives each face to the first leaf chain whose features it touches.
void AddOtherFacesToChains(const AFREntList<FRFACE>& faces, const AFRList<CflChain*>& chains);

/// Children first; chains of a cycle, and those that depend on them, last in their old order.
void SortChainsByDegree(AFRList<CflChain*>& chains);
/// The radius of the first constant-radius edge fillet, 0.0 without one.
double GetChainRadius(const CflChain* chain);
/// False when either varies, which is said by 0.
bool HaveOneRadius(double a, double b);
/// Groups chains that meet at vertex blends or at mitred corners.
void MergeConnectedChains(AFRList<CflChain*>& chains, bool atVertexBlends, bool atMitters);
/// Moves leaf chains out of groups that would depend on one another in a cycle.
void SplitCyclicLeafChains(AFRList<CflChain*>& chains);

// ---- for a host that makes the blends anew

void MergeChainsForRecreation(const CflMergeChainControls& controls, AFRList<CflChain*>& chains);
/// Numbers the chains by position and picks the leaf chains that can be made on their own.
void SetChainPicks(const AFRList<CflChain*>& chains);

// ---- clusters

void ClusterChains(const CflClusterControls& controls, const AFRList<CflChain*>& chains,
                   AFRList<CflCluster*>& clusters);
void SortClustersByDegree(AFRList<CflCluster*>& clusters);
