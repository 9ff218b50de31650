#pragma once

#include "fr/modeler.h"

/// Makes flat faces whole that lie side by side in pieces, as Booleans may leave them.
void JoinFlatPieces(const MOD_BODY& body);
