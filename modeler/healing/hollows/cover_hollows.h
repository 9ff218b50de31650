#pragma once

#include "modeler/healing/requests/face_groups.h"

/// Removes the faces, but first closes the hollows that end in them where they end.
bool RemoveBesideHollows(const FaceGroup& faces);
