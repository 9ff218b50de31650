#pragma once

#include "fr/holes.h"

/// The faces of a hole or boss, and what belongs to its ends but isn't among them: a ball end or a domed top, and the
/// broken edge of a mouth on a curved or inclined face. They have to go with it.
AFREntList<FRFACE> WithCaps(const AFREntList<FRFACE>& faces, FRHoleVolumeType type);
