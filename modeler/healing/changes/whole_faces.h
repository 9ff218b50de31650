#pragma once

#include "fr/modeler.h"

/// Joins faces that lie side by side in pieces, as Booleans leave flat ones and many systems write round ones.
void MakeFacesWhole(const MOD_BODY& body);
