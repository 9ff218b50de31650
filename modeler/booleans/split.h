#pragma once

#include <TopTools_ListOfShape.hxx>

#include "modeler/booleans/operand.h"

/// The shape cut along the blades. They count as meeting it where they come within `play`. Null when Open CASCADE
/// gives up.
Outcome Split(const TopoDS_Shape& shape, const TopTools_ListOfShape& blades, double play = 0);
