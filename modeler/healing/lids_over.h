#pragma once

#include "modeler/healing/drop_loops.h"
#include "modeler/healing/face_groups.h"

/// Which of the faces around a hollow were cut by it, so that their surfaces close its mouths. The others are walls of
/// hollows that run into it. All likely answers, the likeliest first.
std::vector<FaceSet> LidsOver(const FaceGroup& walls);
