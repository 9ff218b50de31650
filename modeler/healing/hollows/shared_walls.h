#pragma once

#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/requests/face_groups.h"

/// The walls of a hollow do. A step has too few.
bool LookAtEachOther(const FaceGroup& walls);

/// Walls of a hollow that run on round an inner corner, and so belong to another one too: a nut trap may share one with
/// the recess beside it.
FaceSet SharedWalls(const FaceGroup& walls);
