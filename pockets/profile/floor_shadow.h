#pragma once

#include "pockets/pool/pocket_util.h"

/// What a pocket's floor covers together with the blends around it, seen along the axis: the outline
/// that the pocket would have with sharp edges. The caller owns it; null for a pocket without a floor. `part`: its box.
MOD_BODY ShadowOfFloor(const McPocketUtil& util, const FRMcPocketFeature& pocket, const FRBox& part);
