#pragma once

#include <vector>

#include "fr/interactive/records.h"

// The walls and ends of a cut meet in concave edges, those of a boss in convex ones. Where they meet the part
// around them, the edge bends the other way: there the feature ends.

/// Whether the way over the coedge leads out of an opening in the face beyond.
bool LeavesOpening(const MOD_COEDGE& coedge);

/// Where a feature goes on from one of its faces.
std::vector<MOD_COEDGE> WaysOn(const MOD_FACE& face, VOLUME_TYPE type);

/// The face and all that hang together with it over such ways.
AFREntList<FRFACE> FacesOfOneBend(const MOD_FACE& face, VOLUME_TYPE type);
