#pragma once

#include <vector>

#include "modeler/records/records.h"

/// Joins pieces of intersection curves that continue each other, so that each branch is one
/// curve, closed where it closes, a line or conic where it is one.
std::vector<CurveState> JoinedBranches(const std::vector<Handle(Geom_Curve)>& pieces);

/// Lets a closed curve start where it crosses the window border of `a`, or of `b` when it
/// does not wind round `a`: then no part of it inside the face runs across its start.
void StartAtBorder(CurveState& curve, const MDLSurface& a, const MDLSurface& b);
