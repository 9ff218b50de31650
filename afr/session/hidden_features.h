#pragma once

#include "afr/extraction/recognition.h"

/// Finds what the searches can't see through the blends of the working copy,
/// and takes it off there. False when the host stopped it.
bool AddHiddenFeatures(MOD_BODY& rest, AFR_Lin_List& features, Searches searches);
