#pragma once

#include "fr/interactive/records.h"

/// The faces of a boss that it doesn't share with the part.
AFREntList<FRFACE> FacesAboveFoot(const MOD_FACE& picked);
