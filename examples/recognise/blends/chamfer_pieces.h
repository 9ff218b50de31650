#pragma once

#include <utility>
#include <vector>

#include "../print.h"
#include "fr/cfl.h"

/// What slots leave of chamfers: pieces without a side that is wider than they are, each with a chamfer that tells it.
std::vector<std::pair<FRFACE, const CflFeature*>> OtherPieces(const MOD_BODY& body,
                                                              const AFRList<CflFeature*>& features,
                                                              const Blends& known);
