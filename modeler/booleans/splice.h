#pragma once

#include "fr/modeler.h"

/// Adds a solid to the body, or takes it out, that fits to it exactly: each of its faces either lies on the body's
/// boundary or is new. So nothing has to be told inside from outside, and only the faces that it touches, all of which
/// must be in `around`, are looked at. On success the part is gone and `touched` gets the faces whose boundary changed;
/// else both are as before.
int Splice(const MOD_BODY& body, const MODENT_LIST& around, const MOD_BODY& part, bool added, MODENT_LIST& touched);
