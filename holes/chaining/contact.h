#pragma once

#include "holes/chaining/chainer.h"

// How the features of a chain that mixes holes and bosses touch one another.

/// A's coedge on an edge that its wall or an open end shares with the wall of b; null when
/// they don't touch. It matters which feature comes first: only the ends of a are looked at.
MOD_COEDGE FindContactCoedge(const FRHoleFeature* a, const FRHoleFeature* b);
/// Appends the end faces along the shell that are no marked feature's wall.
void CollectOpenEndFaces(const AFREntList<FRFACE>& shell, const AFREntList<FRFACE>& ends, AFREntList<FRFACE>& open);
bool IsConvexContact(const MOD_COEDGE& coedge);

/// For AFRList::Sort of a group with mixed features: along the axis of their chain.
int CompareMixedFeaturesAlongChainAxis(const FRHoleFeature* a, const FRHoleFeature* b);
/// Gives every mixed feature of a chain its end 2 where it touches the feature before it.
int OrientMixedFeaturesByContact(const HoleFeatures& features);

/// Lets the axis point the other way, from the upper extent to the lower. What stands at the ends stays.
void TurnAxis(FRHoleParam& param);
