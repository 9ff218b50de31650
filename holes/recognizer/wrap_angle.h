#pragma once

#include "holes/recognizer/recog_info.h"

/// How far a wall turns about its axis: the angle that a rim sweeps, 2 pi for a closed one.
/// Notes a rim point that lies on the axis in the record.
double ComputeWrapAngle(const FRBoundary& boundary, FRHoleRecogInfo& info);
/// Of a wall in several pieces: what they cover together.
double ComputeFeatureWrapAngle(const AFREntList<FRFACE>& wall, const FRPosition& onAxis, const FRUnitVector& axis);

constexpr double kFullTurn = 6.2831853071796;  // radians
