#pragma once

#include "fr/cfl.h"

AFREntList<FRFACE> SupportsOf(const CflFeature& blend);
/// A round wall where nobody rounded an edge.
bool IsFalseFillet(const CflFeature& feature);
