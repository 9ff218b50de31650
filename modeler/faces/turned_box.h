#pragma once

#include "fr/modeler.h"

/// The tight box of a face as it lies after this motion. What is measured in a frame of the part's own is the same
/// wherever the part lies.
FRBox TurnedBox(const MOD_FACE& face, const FRTransf& toFrame);
