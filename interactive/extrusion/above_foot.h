#pragma once

#include "fr/interactive/records.h"

/// At an edge of the part a boss is flush with one side, in a corner with two.
enum class BossPlace { atEdge, inCorner };

/// The faces of a boss that it doesn't share with the part.
AFREntList<FRFACE> FacesAboveFoot(const MOD_FACE& picked, BossPlace place);
