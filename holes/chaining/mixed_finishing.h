#pragma once

#include "holes/chaining/chainer.h"

enum class MixedChainFate { Kept, Rejected, Dropped };

/// Holes, bosses, or both.
void SetChainVolumeType(FRHoleChain& chain);
/// Rejects a chain that runs into a protrusion or starts with one; turns and types the others.
MixedChainFate FinishMixedChain(FRHoleChain& chain);
/// From the foot of the first feature to the farthest top.
int SetMixedChainExtents(FRHoleChain& chain);

/// 1 when a feature of the chain meets a protrusion that the chain doesn't take in.
int CheckChainProtrusions(const FRHoleChain* chain);
