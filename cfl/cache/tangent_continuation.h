#pragma once

#include "fr/modeler.h"

/// 1 when one of two neighbouring coedges of a loop continues the other without a kink,
/// along the same neighbour face or onto one that carries on smoothly.
int CflIsTangentContinuation(const MOD_COEDGE& a, const MOD_COEDGE& b);
