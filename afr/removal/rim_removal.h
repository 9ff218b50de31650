#pragma once

#include "fr/afr.h"

/// The body's faces that stand for the feature's own on the part.
MODENT_LIST OwnFacesOn(const MOD_BODY& body, const ATOMIC_FORM_FEATURE& feature);

/// Deletes a feature whose rim is blended together with the rim, which belongs to it from then on: left alone, it would
/// run around nothing. `blends`: those of the part. False when that is no way to take the feature off.
bool TakeOffWithRim(ATOMIC_FORM_FEATURE& feature, MOD_BODY& body, const MODENT_LIST& blends);
