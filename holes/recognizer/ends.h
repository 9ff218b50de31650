#pragma once

#include "holes/recognizer/recog_info.h"

// What stands at the two ends of a wall.

/// Makes the more level rim end 1, where the wall's extent is cut. Which rim comes first in a file says nothing.
void OrderEnds(FRHoleRecogInfo& info);
/// Sorts the faces met there into end faces, which close the end square to the axis, and
/// support faces.
void FindEndFaces(double angleTolerance, FRHoleRecogInfo& info);
/// End faces that the hole only pierces, such as the floor of a counterbore.
void FindVirtualEndFaces(FRHoleRecogInfo& info);
void ComputeEndTypes(FRHoleRecogInfo& info);
/// Orients the candidate and measures its ends; finds the faces that it runs up to.
void CompleteCandidateEnds(FRHoleRecogInfo& info);

/// The rim that a hole has on one of its end faces.
struct RimOnEndFace {
  RimOnEndFace(const FRHoleRecogInfo& info, const MOD_FACE& endFace);
  FRPosition centre;
  double radius = -1.0;  // stays negative when no rim coedge lies on the face
};
