#pragma once

#include "modeler/healing/cells/gap_surroundings.h"

/// Fills holes that lie within the reach of a bump, each with its steps, bevels and floor. All of them, or none.
bool FillBoresIn(const GapSurroundings& bump, const FaceSet& bores);
