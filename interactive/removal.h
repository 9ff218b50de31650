#pragma once

#include "fr/interactive/records.h"

/// Removes the faces from the body, each end of the gap by itself first, then all together. `solid`
/// gets what that filled or took away, if the removal tells.
int RemoveFeatureFaces(const MOD_BODY& body, FRVolumeFeature& feature, MOD_BODY* solid);
