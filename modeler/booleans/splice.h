#pragma once

#include "fr/modeler.h"

/// Adds a solid to the body, or takes it out, that fits to it exactly: each of its faces either lies on the body's
/// boundary or is new. So nothing has to be told inside from outside, and only the faces that it touches, all of which
/// must be in `around`, are looked at. On success the part is gone and `touched` gets the faces whose boundary changed;
/// else both are as before.
int Splice(const MOD_BODY& body, const MODENT_LIST& around, const MOD_BODY& part, bool added, MODENT_LIST& touched);

/// How a solid lies to the body that it is to fill or to be taken from.
enum class Fit {
  exact,
  overlaps,  // or reaches out of the body that it is to be taken from; rarely it just meets it along an edge
  unknown,
};
/// The same for a solid of which nobody knows whether it fits. Only one that does is spliced.
Fit SpliceIfFits(const MOD_BODY& body, const MOD_BODY& part, bool added, MODENT_LIST& touched);

/// Adds a solid to the body or takes it out, whether it fits or not: for callers whose solids fit nearly always.
int SpliceOrBoolean(MOD_BODY body, const MOD_BODY& part, bool added);
