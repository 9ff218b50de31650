#pragma once

#include <vector>

#include "fr/modeler.h"

/// Adds the lines along which a face turns away from the direction, as wire bodies of the caller's.
void DrawSilhouette(const MOD_FACE& face, const FRUnitVector& direction, std::vector<MOD_BODY>& wires);
/// The same for any surface, but not as exact. `uv` are the bounds of the face.
void TraceSilhouette(const MOD_FACE& face, const double uv[4], const FRUnitVector& direction,
                     std::vector<MOD_BODY>& wires);
