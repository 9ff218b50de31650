#pragma once

#include "fr/udf/feature.h"

/// Takes the feature off the body; false, with the body as it was, when the gap can't be closed.
bool SuppressUdfFeature(const MOD_BODY& body, UdfFeatureBase& feature);
