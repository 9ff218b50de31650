#pragma once

#include "holes/recognizer/recog_info.h"

// How far candidates and features reach along their axes.

void ComputeFeatureMaxExtents(FRHoleRecogInfo& info);
/// Puts the extents of flat ends where their rims lie.
void AlignEndExtents(FRHoleRecogInfo& info);

bool IsCircleAroundAxis(const MOD_CURVE& curve, const FRPosition& onAxis, const FRUnitVector& axis);

/// How one feature lies along another's axis.
enum class ExtentRelation {
  None = 0,
  SameSpan = 1,
  Inside = 2,
  SharesLowerEnd = 3,
  SharesUpperEnd = 4,
  BeyondLowerEnd = 5,
  BeyondUpperEnd = 6,
};
ExtentRelation ClassifyExtentRelation(const FRHoleFeature* a, const FRHoleFeature* b);
/// The same, and whether the ends of b allow the two to be one hole.
bool ClassifyExtentRelationWithEnds(const FRHoleFeature* a, const FRHoleFeature* b, ExtentRelation& relation);
/// One of the feature's extents lies between the two points.
bool HasExtentPointOnSegment(const FRHoleFeature* feature, const FRPosition& a, const FRPosition& b);
