#pragma once

#include "modeler/edits/edit.h"

// Steps that the Euler operators share. All of them leave rings, partners and ends whole.

/// Operators work on edges with a face on each side, or on the border of a sheet. Where
/// more faces meet, sides have no unique other side.
inline bool IsManifold(const MDLEdge* edge) {
  return edge->coedges.size() <= 2;
}

/// Puts a coedge into the ring behind another one.
void InsertAfter(MDLCoEdge* at, MDLCoEdge* coedge);

/// Hands the whole ring of a coedge over to another loop. Who owned it loses its start if
/// that went along; the loop takes the coedge as its start if it had none.
void MoveRing(MDLCoEdge* coedge, MDLLoop* loop);

/// Closes the rings over an edge with both its coedges: what ran into one side goes on
/// behind the other. Loop starts are the caller's to mend.
void CloseOver(MDLCoEdge* a, MDLCoEdge* b);

/// Ends an edge with its coedges, whose rings are closed already, and with the vertices
/// that no other edge uses.
void KillWithFreeEnds(MDLEdge* edge);
void KillIfFree(MDLVertex* vertex);

/// Ends a loop whose coedges are gone or have moved on.
void KillEmpty(MDLLoop* loop);

/// Makes one end of the edge another vertex.
void SetEnd(MDLEdge* edge, bool atStart, MDLVertex* vertex);
