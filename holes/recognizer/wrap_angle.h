#pragma once

#include "holes/recognizer/recog_info.h"

/// How far a wall turns about its axis: the angle that a rim sweeps, 2 pi for a closed one.
/// Notes a rim point that lies on the axis in the record.
double ComputeWrapAngle(const FRBoundary& boundary, FRHoleRecogInfo& info);
double ComputeFeatureWrapAngle(const FRHoleFeature* feature, const MODENT_LIST& coedges);

constexpr double kFullTurn = 6.2831853071796;  // radians
