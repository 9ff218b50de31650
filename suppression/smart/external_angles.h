#pragma once

#include "suppression/smart/loop_hole_step.h"

// How far the border of each face around a hole still has to turn until the hole is closed.
// Curves that would turn a face further than that, or the other way, are the wrong ones.

/// Sets the total angles of a new hole's external faces.
void ComputeExternalAngles(FRLoopHole& hole);
/// Moves the borders of the cut faces on to the new edges. `right` and `left` are the smaller
/// holes that begin with the right and with the left trail.
int UpdateExternalAngles(const FRLoopHoleResult& step, FRLoopHole& right, FRLoopHole& left);
/// The same for the one hole that remains when two were joined.
int UpdateExternalAnglesLoopDependent(const FRLoopHoleResult& step, FRLoopHole& joined);
/// After an edge was drawn across the hole: its last face now ends at its first.
int CloseExternalAngles(FRLoopHole& hole);

/// Puts those of the candidate curves on the two trails that let the faces turn best.
int ComputeEdgeSense(FRLoopHoleResult& step);
