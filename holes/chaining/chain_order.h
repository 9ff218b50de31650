#pragma once

#include "holes/chaining/chainer.h"

// Shared by all ways of chaining. An ordered chain runs along its axis, and so do its
// features: each has end 2 below end 1. Operations answer 0, with nothing changed, when a
// feature, its parameters or its chain are missing.

/// Types the chain of these ordered features by its two outer ends, and turns it where
/// needed, so that each type runs one way only. The list itself keeps its order.
int ClassifyChain(const HoleFeatures& features);
/// The features keep their own direction.
int ReverseChain(FRHoleChain* chain);
/// The axis alone; the features keep their order.
void TurnAxis(FRHoleChain& chain);
/// Turns each feature that runs against its chain.
int AlignFeatureAxes(const HoleFeatures& features);
int SetChainExtents(FRHoleChain* chain);

/// Deletes chains and takes them out of the list. Their features stay, without a chain and
/// unrelated to others.
void DissolveChains(HoleChains& chains, const HoleChains& gone);
/// Other features forget that they are related to these.
void DetachFeatures(const HoleFeatures& features);
