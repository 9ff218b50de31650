#pragma once

#include "fr/modeler.h"

/// Lets edges and vertices take their own geometry once more after an edit, and finishes the
/// loops along the edges: no other ones can have changed.
int ResetGeometry(const MODENT_LIST& edges, const MODENT_LIST& vertices);

// To collect what an edit touched.
void AddBorder(const MOD_FACE& face, MODENT_LIST& edges, MODENT_LIST& vertices);
void AddWithEnds(const MOD_EDGE& edge, MODENT_LIST& edges, MODENT_LIST& vertices);
