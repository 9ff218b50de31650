#pragma once

#include "fr/modeler.h"

/// Adds the splinters that are left of the next step of a hole where others cross it. Hosts hardly see them, so they
/// don't name them.
MODENT_LIST WithSplinters(const MODENT_LIST& faces);
