#pragma once

#include "fr/values/vectors.h"

/// `simArePointsCircular` with a tolerance of the caller's.
bool LieOnCircle(const FRPosition* points, int n, double tol, FRPosition& centre, FRVector& radiusVector,
                 FRUnitVector& axis);

/// The same for `simArePointsCoplanar`; the normal is null when they are collinear.
bool LieInPlane(const FRPosition* points, int n, double tol, FRUnitVector& normal);
