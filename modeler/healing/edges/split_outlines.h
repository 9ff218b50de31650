#pragma once

#include "modeler/healing/requests/face_groups.h"

/// A flat face whose border came to run round several pieces falls into a face for each. Returns the new ones.
FaceGroup SplitAtOutlines(MDLFace* face);
