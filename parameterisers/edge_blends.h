#pragma once

#include "fr/cfl.h"

/// Whether the fillet or chamfer runs along an edge and knows its faces; null isn't one.
bool IsEdgeBlend(const CflFeature* blend);
/// The faces on which it leans, on both sides.
AFREntList<FRFACE> SupportsOf(const CflFeature& blend);
