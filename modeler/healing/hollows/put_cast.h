#pragma once

#include "modeler/healing/cells/gap_surroundings.h"
#include "modeler/healing/hollows/faces_beyond.h"

/// Fills the hollow by its cast. Call it inside an EditScope, and keep that only when
/// the answer is true.
bool PutCast(const FaceGroup& walls, const FacesBeyond& beyond, const GapSurroundings& gap);
