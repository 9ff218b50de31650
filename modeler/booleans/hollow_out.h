#pragma once

#include "fr/modeler.h"

/// Leaves a void where the solid is, which lies in the body's material and touches none of its faces. On success the
/// solid is gone; else it lies outside, and both are as before.
int HollowOut(const MOD_BODY& body, const MOD_BODY& solid);
