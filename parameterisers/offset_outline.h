#pragma once

#include "parameterisers/outline.h"

/// The border of the end face, moved out over the marked blends around it to where these end: the outline of a
/// feature whose blends leave no wall.
Outline OutlineByOffsets(const TXPExtrudeFeature& feature);

/// Records, on blends at the bottom that lean on no wall, the point that stands for their sharp edge or corner.
void RecordEdgesWithoutWall(const TXPExtrudeFeature& feature);
