#pragma once

#include "modeler/booleans/operand.h"

/// Mends a division of planar faces.
Outcome PutHolesInPlace(const Outcome& outcome);
