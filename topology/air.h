#pragma once

#include "fr/modeler.h"

/// What a part leaves empty of the room around a change. The air before and after tells what the part gained or lost:
/// comparing whole parts takes seconds, and fails where this does. Null when it fails.
MOD_BODY AirAround(const FRBox& change, const MOD_BODY& part);
