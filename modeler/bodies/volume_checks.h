#pragma once

#include "fr/modeler.h"

// What tells the right volume of a feature from a wrong one.

/// Every lump has its material inside. In a solid made from a feature's faces, one that is
/// inside out shows what the body loses elsewhere when the feature goes.
bool IsRightWayOut(const MOD_BODY& solid);

/// How far a solid's volume may be off, as its faces lie where they should only within the resolution. A fixed amount
/// would be more than the whole solid in a model in metres.
double VolumeNoise(const MOD_BODY& solid);

/// The solid is all that a body gained or lost between two volumes.
bool IsWholeChange(const MOD_BODY& solid, double before, double after);
