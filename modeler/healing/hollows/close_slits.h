#pragma once

#include "modeler/healing/requests/face_groups.h"

/// Makes bores whole into which slits run: each slit ends in new faces on the bore's surfaces, and the bore's edges run
/// all the way round. Of faces in pieces one is left. Returns the new faces.
std::vector<MDLFace*> CloseSlitsInto(FaceGroup bore);
