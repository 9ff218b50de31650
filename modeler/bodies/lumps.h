#pragma once

#include "modeler/records/records.h"

/// How many groups of faces that hang together across edges the body has.
int CountShells(const MDLBody* body);

/// A new body for each lump, with the attributes that follow a piece cut off. A void stays
/// with the solid around it.
std::vector<MOD_BODY> CopyLumps(const MDLBody* body);
