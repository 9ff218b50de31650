#pragma once

#include "holes/recognizer/recog_info.h"

/// Builds a candidate from a spherical face: its wall, rims and an axis taken from what
/// surrounds it. On success the wall's faces leave `remaining`.
bool BuildSphericalCandidate(const MOD_FACE& face, const FRHoleRecognizerControls& controls,
                             AFREntList<FRFACE>& remaining, FRHoleRecogInfo& info);
