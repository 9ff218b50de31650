#pragma once

#include "interactive/revolution/surfaces.h"

/// Whether the outermost faces look away from the axis: then a cut lies around them.
bool IsGroove(const AFREntList<FRFACE>& faces, const RevolveAxis& axis);
/// Whether the face is the wall of a cut or of a boss about the axis, judged at the point.
VOLUME_TYPE FindVolumeType(const MOD_FACE& face, const FRPosition& point, const RevolveAxis& axis);
