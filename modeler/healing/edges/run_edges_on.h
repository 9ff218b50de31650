#pragma once

#include "modeler/healing/requests/face_groups.h"
#include "modeler/healing/requests/quick_removal.h"

/// Removes the faces and lets the edges that end at the gap run on until they meet. The body is as it was when they
/// don't.
bool RunEdgesOn(const FaceGroup& faces, const JudgeClosing& judge);
