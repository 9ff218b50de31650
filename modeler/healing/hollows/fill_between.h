#pragma once

#include "modeler/healing/requests/face_groups.h"

/// Fills a slot wherever one of its sides faces another one, up to the lower of the two.
bool FillBetween(const FaceGroup& walls);
