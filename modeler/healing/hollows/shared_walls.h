#pragma once

#include <vector>

#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/requests/face_groups.h"

/// The walls of a hollow do. A step has too few.
bool LookAtEachOther(const FaceGroup& walls);

/// Walls that don't only belong to this hollow. A nut trap may share one with the recess beside it, the upper of two
/// pockets has the sides of the lower one, and a slot may be flush with a rib that stands higher than its other side.
/// All likely answers, the likeliest first; none for what is no hollow.
std::vector<FaceSet> SharedWalls(const FaceGroup& walls);
