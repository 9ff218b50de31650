#pragma once

#include "fr/afr.h"

/// With the control for filleted features on, finds what the searches can't see through the blends of the working copy,
/// and takes it off there.
void AddHiddenFeatures(MOD_BODY& rest, AFR_Lin_List& features);
