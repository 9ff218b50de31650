#pragma once

#include "fr/modeler.h"

/// The surface as far as it goes. Takes the surface; a null body where none can be made.
MOD_BODY WholeSheet(MOD_SURFACE surface);

/// A plane, or its part inside the box.
MOD_BODY SheetInPlane(const FRPosition& point, const FRUnitVector& normal);
MOD_BODY SheetInPlane(const FRPosition& point, const FRUnitVector& normal, const FRBox& box);
