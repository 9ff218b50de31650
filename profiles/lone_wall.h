#pragma once

#include "fr/profiles/face_with_limits.h"

/// Bounds the section of a feature that has one wall only: by the wall's two borders that the
/// plane crosses or, where the wall closes on itself, by one point that stands for both ends.
/// Of several closed sections the one through `onPlane` counts.
FRFaceWithLimits* BoundLoneWall(const MOD_FACE& wall, const FRPosition& onPlane, const FRUnitVector& normal);
