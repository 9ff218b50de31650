#pragma once

#include "modeler/healing/requests/face_groups.h"

/// Blends that run into each other may have small faces between them that carry on as both do, though nobody takes them
/// for blends. Their chain only closes with these. False where there are none.
bool RemoveWithPatches(const MOD_BODY& body, const FaceGroup& blends);
