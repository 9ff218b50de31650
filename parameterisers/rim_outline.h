#pragma once

#include "parameterisers/outline.h"

/// The edges in which the walls end on one plane across the axis, closed by a straight side: the outline of grooves
/// and troughs, which are open along their length, whatever their section. None for a boss.
Outline OutlineOfRim(const TXPExtrudeFeature& feature);
