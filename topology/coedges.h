#pragma once

#include <vector>

#include "fr/modeler.h"

std::vector<MOD_COEDGE> CoedgesOf(const MOD_LOOP& loop);

/// The coedge by which an edge bounds the face, or else its other one.
MOD_COEDGE CoedgeOn(const MOD_FACE& face, const MOD_EDGE& edge);

/// The neighbours across every outer loop: a full cylinder has two.
MODENT_LIST FacesAcrossOutline(const MOD_FACE& face);

/// A real corner of the material: knife edges don't count.
bool IsConvex(const MOD_COEDGE& coedge);

/// How far coedges reach along a direction, seen from the origin; low lies above high when there are none.
struct CoedgeReach {
  double low, high;
};
CoedgeReach ReachAlong(const MODENT_LIST& coedges, const FRUnitVector& direction);
