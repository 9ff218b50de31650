#pragma once

#include "fr/modeler.h"

/// Removes the faces together with the pieces of narrow bevels and rounds that turn a corner with them.
bool RemoveWithEdgeBlends(const MOD_BODY& body, const MODENT_LIST& faces);
