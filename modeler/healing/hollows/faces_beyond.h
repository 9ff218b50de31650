#pragma once

#include <optional>

#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/requests/face_groups.h"

/// What the faces around a hollow are to it. The others are walls of hollows that run into it.
struct FacesBeyond {
  FaceSet lids;  // it was cut into them, and their surfaces close its mouths
  FaceSet rims;  // they lead round and away from it, as the tips of fins do, and `flat` closes the mouth between them
  std::optional<SurfaceState> flat;
};

/// All likely answers, the likeliest first.
std::vector<FacesBeyond> FacesBeyondWalls(const FaceGroup& walls);

/// How far the walls reach before the face, as a share of all their reach across it.
double ShareBefore(MDLFace* face, const FaceGroup& walls);
