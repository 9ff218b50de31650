#pragma once

#include "fr/topology/region.h"

/// Covers a border with surfaces spanned between its edges: one patch for each stretch along
/// one outside face, and straight closers where two patches meet. 0 when one can't be made;
/// the patches made until then are in the list.
int FillBorder(const FRBoundary& border, MODENT_LIST& patches);
