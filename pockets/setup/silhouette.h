#pragma once

#include <vector>

#include "fr/modeler.h"

/// Adds the lines along which a face turns away from the direction, as wire bodies of the caller's.
/// 0 when they can't be told exactly.
int DrawSilhouette(const MOD_FACE& face, const FRUnitVector& direction, std::vector<MOD_BODY>& wires);
