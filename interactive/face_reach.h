#pragma once

#include "fr/topology.h"
#include "topology/coedges.h"

/// Where a curved face bulges farthest in a direction.
FRPosition TipOf(const MOD_FACE& face, const FRUnitVector& direction);

/// How far along a direction: a curved face may bulge beyond its edges.
CoedgeReach FullReachOf(const MOD_FACE& face, const FRUnitVector& along);
CoedgeReach FullReachOf(const AFREntList<FRFACE>& faces, const FRUnitVector& along);
