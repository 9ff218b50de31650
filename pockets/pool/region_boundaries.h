#pragma once

#include "fr/topology.h"

/// The loop that lies around all others; null without loops.
FRBoundary* EnclosingLoop(const AFRList<FRBoundary*>& loops);
/// Adds the coedges of the boundary around the faces; answers how many there are then.
int CheckFaceRegions(const AFREntList<FRFACE>& faces, AFREntList<FRCOEDGE>& coedges);
