#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Finds a rib from one of its sides when rounded or bevelled edges hide it from rib recognition: a few faces
/// lead over its top to the other side. The rib's faces are its sides, the picked one first, and the top as far
/// as it isn't marked as a blend. False when a side stands on nothing.
bool FindRoundedRib(const MOD_FACE& picked, AFREntList<FRFACE>& rib, AFREntList<FRFACE>& around);
