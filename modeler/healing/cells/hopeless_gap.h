#pragma once

#include "modeler/healing/cells/gap_surroundings.h"

/// Some line through the gap shows that no choice of cells can close it. That takes a fraction of a millisecond, the
/// cells a tenth of a second.
bool IsHopeless(const GapSurroundings& gap);
