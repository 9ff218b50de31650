#pragma once

// Outlines of features: sections cut from faces by a plane and turned into sheets, sketches
// for the host, and the axis, depth and draft of pocket-like features and grooves.

#include "fr/profiles/param_utils.h"
#include "fr/profiles/pocket_parameterizer.h"
#include "fr/profiles/sketch.h"
#include "fr/profiles/sweep_parameterizer.h"
