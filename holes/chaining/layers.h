#pragma once

#include "holes/chaining/chainer.h"

/// One layer for each group of chains tied together by the relations of their features. The
/// chains that were placed are taken out of the list. The host may stop after each layer.
AFRList<FRHoleLayer*> MakeLayers(HoleChains& chains);

/// Puts every chain after its children, since a hole can only be removed once the holes that
/// end in it are gone. Chains in a cycle come last.
void OrderChainsByDegree(HoleChains& chains);
