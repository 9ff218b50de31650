#pragma once

#include <functional>

#include "fr/modeler.h"

/// What a removal would fill or take away. `remove` tries it on the part, which stays as it is, and hands over the
/// solid that the borders around the gap tell; null when it fails.
MOD_BODY VolumeOfRemoval(const MOD_BODY& part, const std::function<MOD_BODY()>& remove);
