#pragma once

#include "parameterisers/outline.h"

/// The border of the end face, moved out over the marked blends around it to where these end: for features whose blends
/// leave no wall, and for those with too few walls to close an outline, as V-grooves and gussets.
Outline OutlineByOffsets(const TXPExtrudeFeature& feature);

/// Records, on blends at the bottom that lean on no wall, the point that stands for their sharp edge or corner.
void RecordEdgesWithoutWall(const TXPExtrudeFeature& feature);
