#pragma once

#include "fr/modeler.h"

/// What a body gained or lost by a change, as a solid. The air around the change tells: comparing whole parts takes
/// seconds, and fails where this does. Null when it fails, or when the body both gained and lost something, as where a
/// post goes with its pocket and was higher. A corner that gets sharp again may do a little of the other.
MOD_BODY VolumeOfChange(const MOD_BODY& before, const MOD_BODY& after, FRBox room);
