#pragma once

#include "modeler/healing/requests/face_groups.h"

/// Fills a hollow together with all that stands in it, as the posts and ribs of a tray. Bores that one sees through
/// from its mouth run on.
bool FillOver(const FaceGroup& walls);
