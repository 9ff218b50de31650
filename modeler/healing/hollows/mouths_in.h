#pragma once

#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/requests/face_groups.h"

/// Where hollows that stay run into these faces, each through one of them.
std::vector<MDLLoop*> MouthsIn(const FaceGroup& faces);
/// Ends the hollow there in a new face, on the surface of the one that it ran into and looking the other way.
MDLFace* CoverMouth(MDLLoop* mouth);
