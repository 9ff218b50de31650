#pragma once

#include "fr/modeler/body.h"

/// Another number after each edit of the body and each undo, for callers that keep what they worked
/// out. No two bodies ever have the same; 0 for none.
FR_API long VersionOf(const MOD_BODY& body);
/// Another number after each edit of the loop or of what it runs along; -1 once it is gone.
FR_API int VersionOf(const MOD_LOOP& loop);
