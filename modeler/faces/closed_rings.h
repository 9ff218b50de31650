#pragma once

#include "fr/modeler.h"

/// Every loop of the face comes back to its start, over live edges that share their ends. One
/// that doesn't would be walked along for ever, so ask before anything else looks at a face
/// whose loops were linked anew. True for faces that are gone.
bool HasClosedRings(const MOD_FACE& face);
