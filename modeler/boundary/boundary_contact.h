#pragma once

#include "modeler/boundary/face_region.h"

/// Whether the boundary of a face meets itself anywhere but in the vertices that join its
/// edges: it crosses, touches or runs along itself.
bool MeetsItself(const FaceRegion& region, const MDLSurface& surface);
