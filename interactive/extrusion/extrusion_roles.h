#pragma once

#include "interactive/extrusion/extrusion.h"

/// Tells which part each face around a swept outline plays.
void ClassifyExtrusionFaces(ExtrusionWork& work, const ExtrusionProfile& profile);
