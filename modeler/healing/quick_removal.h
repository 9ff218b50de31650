#pragma once

#include "fr/modeler.h"

/// Deletes the faces where the gap closes by edges that run on, which takes milliseconds. Nothing changes otherwise:
/// for callers who have another way then.
bool DeleteFacesQuickly(const MOD_BODY& body, const MODENT_LIST& faces);
