#pragma once

#include "modeler/booleans/operand.h"

/// An edge of these faces runs through the surface of the solid into its inside: so body and solid have room in common.
/// Found without a Boolean, but only told of solids that are convex between planes.
bool IsPierced(const MDLBody* solid, const Operand& faces);
