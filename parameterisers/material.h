#pragma once

#include "fr/parameterisers/extrude.h"

/// Whether the measured solid lies where the feature does: a boss in the material, a cut outside it. Islands in a
/// pocket and holes in a boss don't count, as long as they are the smaller part.
bool LiesOnItsSideOfTheSkin(const TXPExtrudeFeature& feature);
