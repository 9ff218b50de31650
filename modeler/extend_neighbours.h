#pragma once

#include "modeler/drop_loops.h"

/// Removes the faces by Open CASCADE's removal of features, on as much of the body as that
/// needs. The outcome has to be checked. Call it inside an EditScope.
bool ExtendNeighbours(const std::vector<MDLFace*>& faces, std::vector<MDLFace*>& touched);
