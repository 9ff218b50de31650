#pragma once

#include "suppression/smart/loop_hole_step.h"

// The two ways to cut a hole into smaller ones, and to close those.

/// The start edge runs on to an opposite face. From there new edges follow the face to both
/// sides.
int SolveFaceSubProblems(FRSmartRun& run, FRLoopHole& hole, const FROppositeResult& opposite);
/// The start edge and the opposite one are pieces of one edge, which is made whole again.
int SolveCodefinedSubProblems(FRSmartRun& run, FRLoopHole& hole, const FROppositeResult& opposite);
