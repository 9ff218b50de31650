#pragma once

#include <vector>

#include "fr/parameterisers/extrude.h"

/// Walls in the order in which they follow one another, the last meeting the first.
using WallRing = AFREntList<FRFACE>;

/// The rings around a feature and around islands in it. A side where the feature is open is closed by the face
/// of the part beside it. None when the walls form no rings.
std::vector<WallRing> FindWallRings(const TXPExtrudeFeature& feature);
