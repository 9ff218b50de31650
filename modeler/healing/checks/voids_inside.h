#pragma once

#include <functional>

#include "modeler/healing/requests/face_groups.h"

/// Runs a removal of the faces, and takes it back when it fails or throws, or when a void that was inside what went,
/// or reached into it, would be left with space on both sides, or when the faces around have run far out of the part
/// or over a bump that should have gone.
bool RemoveRoundNoVoid(const FaceGroup& faces, const std::function<bool()>& remove);
