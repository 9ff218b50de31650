#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// What has to go for a boss or a rib to come off. Its own faces aren't always right: a side that is flush with the
/// part runs on below, and has to end lower instead, while the rim of a hole through it is in nobody's list but would
/// be left in the air. So it's the faces above the ground on which it stands. Empty when it stands on nothing.
AFREntList<FRFACE> StandingFaces(const AFREntList<FRFACE>& block);
