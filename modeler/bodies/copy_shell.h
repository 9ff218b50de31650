#pragma once

#include "fr/modeler.h"

/// A new body of the faces that hang together with this one, without the voids that they go round.
MOD_BODY CopyShellOf(const MOD_FACE& face);
