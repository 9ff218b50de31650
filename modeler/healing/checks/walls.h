#pragma once

#include "modeler/healing/requests/face_groups.h"

template <class Visit>
void ForEachSide(const MDLFace* face, const Visit& visit) {
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (MDLCoEdge* side : Ring(loop->start)) visit(side);
}

template <class Visit>
void ForEachSide(const std::vector<MDLLoop*>& loops, const Visit& visit) {
  for (const MDLLoop* loop : loops)
    for (MDLCoEdge* side : Ring(loop->start)) visit(side);
}

/// Null at an open border.
inline MDLFace* FaceAcross(const MDLCoEdge* side) {
  return side->partner[0] ? side->partner[0]->loop->face : nullptr;
}

/// The parameter half-way along its edge.
inline double MiddleOf(const MDLCoEdge* side) {
  return (side->edge->t0 + side->edge->t1) / 2;
}

/// The faces meet at an angle there, and don't run into each other.
bool IsSharp(MDLCoEdge* side);
bool IsInnerCorner(MDLCoEdge* side);
/// A ball, a ring or a cylinder that runs on smoothly into others, as a bevel doesn't.
bool IsRound(const MDLFace* face);
/// The wall of a hole.
bool IsHollowRound(MDLFace* face);
/// Both are walls of holes on one axis.
bool AreInOneHole(MDLFace* one, MDLFace* other);

/// Those of a bump do. Those of a hollow look at each other.
bool SurroundMaterial(const FaceGroup& walls);
