#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Finds a rib without a flat top from one of its sides: one fillet or chamfer, or two that meet, lead over it
/// to the other side. The rib's faces are its sides, the picked one first; a top that isn't marked as a blend
/// comes along. False when the two sides stand on nothing.
bool FindRoundedRib(const MOD_FACE& picked, AFREntList<FRFACE>& rib, AFREntList<FRFACE>& around);
