#pragma once

#include "modeler/operand.h"

/// Mends a division of planar faces.
Outcome PutHolesInPlace(const Outcome& outcome);
