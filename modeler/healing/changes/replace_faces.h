#pragma once

#include "fr/modeler.h"

/// Puts the faces of some sheets in the place of these, and tells which they are on the body. False, with nothing
/// done, when they don't close it again.
bool ReplaceFaces(const MOD_BODY& body, const MODENT_LIST& faces, const MOD_BODY& sheets, MODENT_LIST& put);
