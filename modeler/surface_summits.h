#pragma once

#include "modeler/face_region.h"

/// Parameters where a general surface is locally farthest along the direction, within the
/// extent of the region but not on its border.
std::vector<FRParPosition> Summits(const MDLSurface& surface, const FaceRegion& region, const FRUnitVector& direction);
