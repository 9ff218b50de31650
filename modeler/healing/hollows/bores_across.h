#pragma once

#include "modeler/healing/requests/face_groups.h"

/// Removes the walls of a slit or pocket across which bores go on wider or narrower than they came.
bool RemoveAcrossBores(const FaceGroup& walls);
