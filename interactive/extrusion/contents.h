#pragma once

#include "fr/interactive/records.h"

/// Adds to a feature what goes with it because it stands, opens or lies inside. `wallsAndEnds` are the feature's
/// faces without its blends.
void AddContents(AFREntList<FRFACE>& feature, const AFREntList<FRFACE>& wallsAndEnds, VOLUME_TYPE type);
/// Adds the holes that open in the sides which a boss shares with the part, as in an ear as thick as its plate.
void AddHolesBetweenSides(AFREntList<FRFACE>& boss);
