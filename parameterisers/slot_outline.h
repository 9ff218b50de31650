#pragma once

#include "parameterisers/outline.h"

/// A slot between two parallel walls, open at both ends: a rectangle as long as its faces reach, whatever
/// stands in it or divides them. None for other features.
Outline OutlineBetweenTwoWalls(const TXPExtrudeFeature& feature);
/// The same between two walls with a draft. Roundings may close such a feature at its ends: other ways come first.
Outline OutlineBetweenLeaningWalls(const TXPExtrudeFeature& feature);
