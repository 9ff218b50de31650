#pragma once

#include "holes/chaining/chainer.h"

/// One chain for each group of features that go on into one another. The host hears of every
/// feature and chain, and may stop. 0 when it refuses the start.
int MakeChains(const HoleFeatures& features, HoleChains& chains);
/// Orders the features of each chain along its axis, types the chain and measures it.
int FinishChains(const HoleChains& chains);

/// The features that go on into one another from the seed on. They belong to the chain now.
HoleFeatures TakeGroup(FRHoleFeature* seed, FRHoleChain* chain);
using CompareHoleFeatures = int (*)(const FRHoleFeature*, const FRHoleFeature*);
void OrderChain(FRHoleChain& chain, CompareHoleFeatures compare);

/// For AFRList::Sort: features in the order of their middles along the chain's axis.
int CompareFeaturesAlongChainAxis(const FRHoleFeature* a, const FRHoleFeature* b);
/// Turns a list that ends in the wider, open mouth and runs against its chain.
void OrientChainFeatureList(HoleFeatures& features);
