#pragma once

#include <vector>

#include "fr/modeler.h"

/// Turns about the corner between two neighbouring coedges of a boundary, from the face across
/// the first to the face across the second, and collects the coedges that end there. An open
/// edge ends the turn.
std::vector<MOD_COEDGE> CoedgesOutsideCorner(const MOD_COEDGE& before, const MOD_COEDGE& after);
