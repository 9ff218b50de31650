#pragma once

#include "modeler/healing/drop_loops.h"
#include "modeler/healing/face_groups.h"

template <class Visit>
void ForEachSide(const MDLFace* face, const Visit& visit) {
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (MDLCoEdge* side : Ring(loop->start)) visit(side);
}

bool IsInnerCorner(MDLCoEdge* side);
/// The wall of a hole.
bool IsHollowRound(MDLFace* face);

/// Those of a bump do. Those of a hollow look at each other.
bool SurroundMaterial(const FaceGroup& walls);

/// What the walls of a bump stand on, the likeliest answer first.
std::vector<FaceSet> GroundsUnder(const FaceGroup& walls);
