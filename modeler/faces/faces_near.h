#pragma once

#include <vector>

#include "fr/modeler.h"

/// The faces of a body whose box meets this one, in no particular order. After the first time
/// it no longer goes through all of them.
void FacesNear(const MOD_BODY& body, const FRBox& box, MODENT_LIST& near);
/// Those whose box a ray meets.
std::vector<MDLFace*> FacesAlong(const MOD_BODY& body, const FRPosition& start, const FRUnitVector& ray);
/// The loops of a face whose edges' box meets this one.
std::vector<MDLLoop*> LoopsNear(const MDLFace* face, const FRBox& box);
