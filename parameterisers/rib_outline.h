#pragma once

#include "fr/parameterisers/rib.h"

/// Draws the outline of the rib where its middle plane cuts the faces between its sides, up to what it stands
/// on: as segments, and as a wire.
void DrawRibOutline(TXPRibFeature& feature);
