#pragma once

#include "modeler/healing/changes/border_change.h"

void AddLoop(MDLFace* face, const Border& border);

/// Adds the faces that the loops bound on a surface. Each loop has its face on the left, as seen from outside, so that
/// the loops tell which way out the faces look; one that runs the other way within a larger one is a hole.
std::vector<MDLFace*> AddFaces(MDLBody* body, const SurfaceState& surface, const std::vector<Border>& loops);
