#pragma once

#include <vector>

#include "fr/modeler.h"

std::vector<MOD_COEDGE> CoedgesOf(const MOD_LOOP& loop);
/// Those of all its loops.
std::vector<MOD_COEDGE> CoedgesOf(const MOD_FACE& face);

/// The coedge by which an edge bounds the face, or else its other one.
MOD_COEDGE CoedgeOn(const MOD_FACE& face, const MOD_EDGE& edge);

MODENT_LIST FacesAround(const MOD_FACE& face);
/// Only across its outer loops, of which a full cylinder has two.
MODENT_LIST FacesAcrossOutline(const MOD_FACE& face);

/// Real corners of the material: knife edges and slits don't count.
bool IsConvex(const MOD_COEDGE& coedge);
bool IsConcave(const MOD_COEDGE& coedge);

/// How far coedges reach along a direction, seen from the origin; low lies above high when there are none.
struct CoedgeReach {
  double low, high;
};
CoedgeReach ReachAlong(const MODENT_LIST& coedges, const FRUnitVector& direction);
