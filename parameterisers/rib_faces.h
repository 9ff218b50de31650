#pragma once

#include "fr/parameterisers/rib.h"

/// Sorts the faces that the host gave into the two sides of the rib and those that run between them.
void SortRibFaces(TXPRibFeature& feature);

/// How far one face lies behind the plane of another, on the side of the material.
double DepthBehind(const MOD_FACE& side, const MOD_FACE& other);

/// Whether flat faces look away from each other, as the sides of a rib do, drafted or not. Those of a slot look at each
/// other.
bool AreOpposite(const MOD_FACE& a, const MOD_FACE& b);

/// Completes the faces of a rib, its sides first, by a top that bevels or roundings part from the sides. Marked ones
/// stay out.
void AddFacesBetweenSides(AFREntList<FRFACE>& rib);
