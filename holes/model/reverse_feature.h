#pragma once

#include "fr/holes/feature.h"

/// Turns a feature end for end. 0 when it has no parameters. Twice restores it.
int ReverseFRHoleFeature(FRHoleFeature* feature);
