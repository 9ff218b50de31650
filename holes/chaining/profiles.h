#pragma once

#include "holes/chaining/chainer.h"

/// Half of the section through a chain's axis, as a sheet; null when it can't be made.
MOD_BODY CreateChainProfileSheet(const FRHoleChain& chain);
/// Turns the section about the axis and hands the solid to the chain. Without a section the
/// chain keeps what it has.
void GenerateChainFeatureSolid(FRHoleChain& chain);
/// A chain that fails doesn't keep the others from getting theirs.
void GenerateChainProfiles(const HoleChains& chains);
