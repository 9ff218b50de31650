#pragma once

#include "modeler/healing/requests/face_groups.h"

/// Takes off what stands on the part, down to the surfaces on which it stands.
bool CutOffBump(const FaceGroup& walls);
