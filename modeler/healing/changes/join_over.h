#pragma once

#include "modeler/healing/edges/drop_loops.h"

/// Takes the edge out, so that the faces on both sides are one. It is the one that isn't a lid, if any.
bool JoinOver(MDLEdge* edge, const FaceSet& lids = {});

/// The same over those of the edges that part one surface, so that a body gets whole faces.
void JoinPieces(const MODENT_LIST& edges, const FaceSet& lids = {});
