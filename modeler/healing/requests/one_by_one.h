#pragma once

#include "modeler/healing/requests/face_groups.h"

/// Removes the faces one after the other, as far as others of them have to go first. For the blends of a chain, each of
/// which lies between two supports: these grow until they meet in the sharp edge, and blends that are still there count
/// as ends. False when a face stays; then nothing has changed.
bool RemoveOneByOne(const FaceGroup& faces);
