#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Which faces have to be deleted for a boss or a rib to come off, where deleting its own doesn't do. A side that is
/// flush with the part runs on below, so it has to stay and end lower. What is in the block only has to go along, such
/// as the rim of a hole through it, which nobody counts among its faces. 1 with the faces for
/// `FRSuppressor::DeleteFaces`; 0 with none when it doesn't come off that way either. The body is left as it is.
FR_API int FRFindBlockFaces(const MOD_BODY& body, const AFREntList<FRFACE>& block, AFREntList<FRFACE>& faces);
