#pragma once

#include <vector>

#include "fr/modeler.h"

/// A smooth curve through the points in turn, no two of which may coincide. Null for fewer than two.
MOD_CURVE CurveThrough(const std::vector<FRPosition>& points);
