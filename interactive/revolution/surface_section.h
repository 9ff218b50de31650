#pragma once

#include "fr/profiles.h"
#include "interactive/revolution/surfaces.h"

/// Where a half plane from the axis outwards meets the surfaces of the faces, each between its neighbours:
/// one chain, in order, which is the caller's. Null when they don't form one.
FRProfile* SectionOfSurfaces(const AFREntList<FRFACE>& faces, const RevolveAxis& axis, const MOD_BODY& halfPlane);
