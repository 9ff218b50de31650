#pragma once

#include "fr/afr/atomic_feature.h"

/// Where others cut through a feature, its walls lie on the part in pieces. Taking the others off joined them
/// under the name of one piece: this adds the others to the feature's own faces.
void AddWallPieces(ATOMIC_FORM_FEATURE& feature, const MOD_BODY& part);
