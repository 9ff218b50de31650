#pragma once

#include "holes/chaining/chainer.h"

/// Moves the chains into new layers, one for each group tied together by the relations of their
/// features. The host may stop after each layer.
void MakeLayers(HoleChains& chains, AFRList<FRHoleLayer*>& layers);

/// Puts every chain after its children, since a hole can only be removed once the holes that
/// end in it are gone. Chains in a cycle come last.
void OrderChainsByDegree(HoleChains& chains);
