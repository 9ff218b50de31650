#pragma once

#include "modeler/healing/edges/gap.h"

/// Closes a gap whose edges don't meet in any simple order: the surfaces of the faces round
/// it cut the space there into cells, and each becomes material or stays empty, so that the
/// removed faces no longer part the two. The outcome has to be checked. Call it inside an
/// EditScope.
bool FillCells(const FaceGroup& gone, FaceGroup& touched);
