#pragma once

#include "fr/holes.h"

/// The faces of a hole or boss, and what closes its ends: a ball end or a domed top isn't among them, but has to go
/// with them.
AFREntList<FRFACE> WithCaps(const AFREntList<FRFACE>& faces, FRHoleVolumeType type);
