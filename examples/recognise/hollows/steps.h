#pragma once

#include "neighbourhood.h"

/// A step may go on around the corners of its floor, where the library finds no other.
AFREntList<FRFACE> StepRoundCorners(const Shape& step, const Neighbourhood& all, const Blends& blends);
