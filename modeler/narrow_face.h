#pragma once

#include "fr/modeler.h"

/// Outlines that fall on one another are never quite the same. Nobody meant the faces between them.
bool IsNarrow(const MOD_FACE& face);
/// Gives such faces of a sheet to their neighbours.
void MergeNarrowFaces(const MOD_BODY& sheet);
