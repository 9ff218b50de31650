#pragma once

#include "fr/cfl/feature.h"

/// Whether the edge that a fillet or chamfer replaces bends this way. Null replaces none.
bool StandsFor(const CflFeature* blend, CflAngleType edge);

/// Whether a blend runs along the face, or along one of the faces. One that only ends there doesn't.
bool LeansOn(const CflFeature& blend, const MOD_FACE& face);
bool LeansOn(const CflFeature& blend, const AFREntList<FRFACE>& faces);

/// Whether a face beside this one is the blend of such an edge and only ends here, as the small triangle at the foot of
/// a wall whose edge at the side of the part is chamfered. It meets the face like a wall, but isn't one.
bool EndsAt(const CflFeature* blend, CflAngleType edge, const MOD_FACE& face);
