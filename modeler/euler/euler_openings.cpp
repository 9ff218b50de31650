#include <algorithm>

#include "modeler/euler/euler_rings.h"

// Edges and vertices that open, so that a face or an edge fits in, and close again.

namespace {

/// One end of an edge at a vertex.
struct EdgeEnd {
  MDLEdge* edge;
  bool atStart;
};

EdgeEnd FirstEnd(const MDLCoEdge* coedge) {
  return {coedge->edge, coedge->along};
}
EdgeEnd LastEnd(const MDLCoEdge* coedge) {
  return {coedge->edge, !coedge->along};
}

/// Turns about the vertex where both coedges end, from the corner behind `a` to that behind
/// `b`, and gathers the edge ends in between. False when a border comes first, or the
/// corner of `a` again: then `b` lies in another fan of faces.
bool TurnTo(const MDLCoEdge* b, const MDLCoEdge* a, std::vector<EdgeEnd>& passed) {
  const MDLCoEdge* at = a;
  do {
    const MDLCoEdge* next = at->next;
    passed.push_back(FirstEnd(next));
    at = next->partner[0];
  } while (at && at != b && at != a);
  return at == b;
}

/// The same backwards from the corner behind `b`, as far as the border.
void TurnBackToBorder(const MDLCoEdge* b, std::vector<EdgeEnd>& passed) {
  for (const MDLCoEdge* at = b; at; at = at->partner[0] ? at->partner[0]->previous : nullptr)
    passed.push_back(LastEnd(at));
}

/// The edge ends from next(a) to b, turning about their common vertex. On the border of a
/// sheet that turn may have to cross the open side.
bool EndsBetween(const MDLCoEdge* a, const MDLCoEdge* b, std::vector<EdgeEnd>& ends) {
  if (TurnTo(b, a, ends)) return true;
  std::vector<EdgeEnd> others;
  if (!TurnTo(a, b, others)) return false;
  TurnBackToBorder(b, ends);
  return true;
}

}  // namespace

int MilEulerOperators::CreateFaceSlitEdge(const MOD_COEDGE& c, MOD_FACE& newFace, MOD_EDGE& newEdge) {
  MDLCoEdge* coedge = Live(c);
  newFace = MOD_FACE();
  newEdge = MOD_EDGE();
  if (!coedge || !IsManifold(coedge->edge)) return 0;
  MDLEdge* edge = coedge->edge;
  EditScope edit(edge->body);

  MDLEdge* doubled = NewEdge(edge->body);
  SetEnds(doubled, edge->start, edge->end);
  MDLFace* between = NewFace(edge->body);
  MDLLoop* loop = NewLoop(between);
  MoveCoEdge(coedge, doubled, coedge->along);
  MDLCoEdge* onOld = NewCoEdge(edge, loop, coedge->along);
  if (IsAlone(coedge)) {
    MDLCoEdge* onNew = NewCoEdge(doubled, NewLoop(between), !coedge->along);
    LinkNext(onOld, onOld);
    LinkNext(onNew, onNew);
  } else {
    MDLCoEdge* onNew = NewCoEdge(doubled, loop, !coedge->along);
    LinkNext(onOld, onNew);
    LinkNext(onNew, onOld);
  }
  PairCoEdges(edge);
  PairCoEdges(doubled);

  newFace = MOD_FACE(between);
  newEdge = MOD_EDGE(doubled);
  return edit.Keep();
}

int MilEulerOperators::DeleteFaceUnslit(const MOD_FACE& gone, const MOD_EDGE& kept) {
  MDLFace* face = Live(gone);
  MDLEdge* edge = Live(kept);
  if (!face || !edge || !face->loops) return 0;
  std::vector<MDLCoEdge*> sides;
  for (const MDLLoop* loop = face->loops; loop && sides.size() <= 2; loop = loop->next)
    for (MDLCoEdge* coedge : Ring(loop->start)) sides.push_back(coedge);
  if (sides.size() != 2 || sides[0]->edge == sides[1]->edge) return 0;
  if (sides[0]->edge != edge) std::swap(sides[0], sides[1]);
  MDLEdge* other = sides[1]->edge;
  if (sides[0]->edge != edge || !IsManifold(edge) || !IsManifold(other)) return 0;
  // Two rings close up without their vertices meeting, so nothing else may hang on the other.
  const bool ring = IsAlone(sides[0]);
  if (ring && other->start && other->start->edges.size() > 1) return 0;
  EditScope edit(face->body);

  const bool along = sides[0]->along;
  MDLCoEdge* outer = sides[1]->partner[0];
  Kill(face);
  if (outer) MoveCoEdge(outer, edge, along);
  PairCoEdges(edge);
  KillWithFreeEnds(other);
  return edit.Keep();
}

int MilEulerOperators::OpenVertexIntoEdge(const MOD_VERTEX& v, const MOD_COEDGE& a, const MOD_COEDGE& b,
                                          MOD_EDGE& newEdge, MOD_VERTEX& newVertex) {
  MDLVertex* vertex = Live(v);
  MDLCoEdge *first = Live(a), *second = Live(b);
  newEdge = MOD_EDGE();
  newVertex = MOD_VERTEX();
  if (!vertex || !first || !second || first == second || EndOf(first) != vertex || EndOf(second) != vertex) return 0;
  if (!std::all_of(vertex->edges.begin(), vertex->edges.end(), IsManifold)) return 0;
  std::vector<EdgeEnd> moving;
  if (!EndsBetween(first, second, moving)) return 0;
  EditScope edit(vertex->body);

  MDLVertex* opened = NewVertex(vertex->body);
  opened->point = vertex->point;
  opened->placed = vertex->placed;
  opened->tolerance = vertex->tolerance;
  for (const EdgeEnd& end : moving) SetEnd(end.edge, end.atStart, opened);
  MDLEdge* edge = NewEdge(vertex->body);
  SetEnds(edge, vertex, opened);
  InsertAfter(first, NewCoEdge(edge, first->loop, true));
  InsertAfter(second, NewCoEdge(edge, second->loop, false));
  PairCoEdges(edge);

  newEdge = MOD_EDGE(edge);
  newVertex = MOD_VERTEX(opened);
  return edit.Keep();
}
