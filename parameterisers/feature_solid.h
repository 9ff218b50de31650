#pragma once

#include "parameterisers/outline.h"

/// The outline swept along the vector, each wall leaning as on the part. Null when that isn't possible.
MOD_BODY SweepOutline(const Outline& outline, const FRVector& sweep, const TXPExtrudeFeature& feature);

/// Whether the record's measures agree: the middle of the depth lies between top and bottom, and the solid's
/// faces look as the feature's do.
bool IsMeasuredRight(const TXPExtrudeFeature& feature);
