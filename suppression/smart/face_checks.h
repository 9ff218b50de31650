#pragma once

#include "fr/modeler.h"

/// Whether a face that was just finished can stand as it is.
int CheckCreatedFace(const MOD_FACE& face);
/// Nothing lies between its edges: two that coincide, or no area at all.
int CheckZeroAreaFace(const MOD_FACE& face);
