#pragma once

#include "fr/modeler.h"

/// Deletes the faces together with those that can't stay without them, though nobody named these. With `solid`, what
/// the removal filled or took away.
bool DeleteWithCompanions(const MOD_BODY& body, const MODENT_LIST& faces, MOD_BODY* solid = nullptr);
