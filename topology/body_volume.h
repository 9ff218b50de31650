#pragma once

#include "fr/modeler.h"

/// 0 for a body that is null or encloses nothing.
double BodyVolume(const MOD_BODY& body);
