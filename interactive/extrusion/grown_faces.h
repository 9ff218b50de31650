#pragma once

#include "fr/interactive/records.h"

/// All faces that go with the cut or boss to which a face belongs: its walls and ends, the blends at
/// its mouth or foot, and what stands or opens inside it.
AFREntList<FRFACE> GrowFeature(const MOD_FACE& picked, VOLUME_TYPE type);
