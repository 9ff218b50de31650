#pragma once

#include "fr/interactive/records.h"

/// Adds to a feature what goes with it because it stands, opens or lies inside. `wallsAndEnds` are the feature's
/// faces without its blends.
void AddContents(AFREntList<FRFACE>& feature, const AFREntList<FRFACE>& wallsAndEnds, VOLUME_TYPE type);
