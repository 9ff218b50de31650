#pragma once

#include "modeler/healing/requests/face_groups.h"

/// Removes the faces where some of them go on beyond others, as the round along a floor does on the other side of a rib
/// that crosses it. These become one with what they continue.
bool RemoveBeforeWallsBeyond(const FaceGroup& faces);
