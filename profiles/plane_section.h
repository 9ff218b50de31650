#pragma once

#include "fr/modeler.h"

/// Of the curves in which two surfaces meet, the one that runs through both points; null without one.
MOD_CURVE SectionThrough(const MOD_SURFACE& a, const MOD_SURFACE& b, const FRPosition& start, const FRPosition& end);
