#pragma once

#include "fr/modeler.h"

/// How much the body has gained since its last undo mark; negative when it lost material, and nothing for an open one.
/// Only faces that have changed are measured, however large the body is. Not a number where one of them can't be.
double VolumeGained(const MOD_BODY& body);
