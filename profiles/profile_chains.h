#pragma once

#include "fr/profiles/param_utils.h"

/// Puts the segments in the order in which they follow one another. False, with nothing changed, when they don't.
bool PutInOrder(const FRParamUtils& utils, FRProfile& profile);
