#pragma once

#include "fr/holes/feature.h"

/// What the wall of a mixed feature is near one of its ends.
FRHoleVolumeType GetMixedTypeEndVolumeType(const FRHoleFeature& feature, const MOD_COEDGE& end,
                                           const MOD_COEDGE& otherEnd);
