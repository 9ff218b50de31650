#pragma once

#include "fr/modeler.h"

/// What the face adds to the volume of its body, seen from `apex`: the cone from there to the face. Of faces that
/// change together, the sum tells how the body changes, without the rest of it.
double ConeVolume(const MOD_FACE& face, const FRPosition& apex);
