#pragma once

#include "modeler/healing/cells/gap_surroundings.h"

/// Cells are for gaps that few surfaces close where many faces were, such as a hollow or a chain of blends, and for
/// plain surroundings. Elsewhere edges that run on close the gap, or nothing does: the faces are no whole feature.
bool AreCellsWorthMaking(const GapSurroundings& gap);
