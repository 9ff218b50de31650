#pragma once

#include "modeler/healing/hollows/faces_beyond.h"

/// Between the round tips of fins nothing around a slot's mouth could grow over it, so a flat lid from rim to rim does.
/// False where there are no such rims, or not in one plane.
bool CloseBetweenRims(const FaceGroup& walls, FacesBeyond& beyond);
