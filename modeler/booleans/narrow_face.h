#pragma once

#include "fr/modeler.h"

/// Outlines that fall on one another are never quite the same. Nobody meant the faces between them.
bool IsNarrow(const MOD_FACE& face);
/// Gives those of these faces of a sheet to their neighbours.
void MergeNarrowFaces(const MODENT_LIST& faces);
