#pragma once

#include "fr/modeler.h"

/// The faces with the rounds between them, which lean on nothing else. Hosts name the walls and the floor of a slot,
/// but not always the rounds in its corners.
MODENT_LIST WithRoundsBetween(const MODENT_LIST& faces);
