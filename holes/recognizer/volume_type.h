#pragma once

#include "holes/recognizer/recog_info.h"

/// Whether the wall bounds empty space, material or, for a torus, both. Also takes the axis
/// and radii from the wall's surface. The type stays None when nothing tells.
void ComputeVolumeType(FRHoleRecogInfo& info);
