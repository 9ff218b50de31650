#pragma once

#include "fr/interactive/records.h"

/// Whether the removal of the feature must be checked afterwards: not when every face of its solid is
/// known, and it stands on one plane or opens through one.
bool NeedsCheck(const IfrFeature& feature, VOLUME_TYPE type, const FRUnitVector& direction);
