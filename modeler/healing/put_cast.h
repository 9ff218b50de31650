#pragma once

#include "modeler/healing/faces_beyond.h"
#include "modeler/healing/gap_surroundings.h"

/// Fills the hollow by its cast. Call it inside an EditScope, and keep that only when
/// the answer is true.
bool PutCast(const std::vector<MDLFace*>& walls, const FacesBeyond& beyond, const GapSurroundings& gap);
