#pragma once

#include "holes/recognizer/recog_info.h"

// Whether other features get in a candidate's way.

/// Whether the rim of a partial wall borders nothing but the hole's surroundings. A rounded
/// corner, which runs smoothly into planes on both sides, is no hole at all.
bool CheckPartialRim(const FRHoleRecogInfo& info);
/// Material stands inside the hole. May note that other features cut into a partial wall.
bool HasInteractingProtrusion(FRHoleRecogInfo& info);
