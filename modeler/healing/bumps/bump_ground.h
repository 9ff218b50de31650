#pragma once

#include <optional>

#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/requests/face_groups.h"

template <class Visit>
void ForEachSide(const MDLFace* face, const Visit& visit) {
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (MDLCoEdge* side : Ring(loop->start)) visit(side);
}

bool IsInnerCorner(MDLCoEdge* side);
/// The wall of a hole.
bool IsHollowRound(MDLFace* face);
/// Both are walls of holes on one axis.
bool AreInOneHole(MDLFace* one, MDLFace* other);

/// Those of a bump do. Those of a hollow look at each other.
bool SurroundMaterial(const FaceGroup& walls);

/// What parts a bump from the rest.
struct BumpGround {
  FaceSet feet;  // what it stands on
  FaceSet ends;  // those of its walls on which arms or ribs lean, which end there
};
/// The likeliest answer first.
std::vector<BumpGround> GroundsUnder(const FaceGroup& walls);
/// Only where something leans on the walls.
std::optional<BumpGround> GroundBesideArms(const FaceGroup& walls);
