#include "modeler/euler/euler_rings.h"

// New edges and vertices in the boundary of a face.

namespace {

/// The first coedge of the loop that ends at the vertex: the corner lies behind it.
MDLCoEdge* CornerAt(const MDLLoop* loop, const MDLVertex* vertex) {
  for (MDLCoEdge* coedge : Ring(loop->start))
    if (EndOf(coedge) == vertex) return coedge;
  return nullptr;
}

/// The edge from the corner behind `from` to that behind `to`, with both its coedges. It
/// splits one ring in two, or makes one of two.
MDLEdge* Connect(MDLCoEdge* from, MDLCoEdge* to) {
  MDLEdge* edge = NewEdge(from->body);
  SetEnds(edge, EndOf(from), EndOf(to));
  MDLCoEdge* out = NewCoEdge(edge, from->loop, true);
  MDLCoEdge* back = NewCoEdge(edge, from->loop, false);
  MDLCoEdge *afterFrom = from->next, *afterTo = to->next;
  LinkNext(from, out);
  LinkNext(out, afterTo);
  LinkNext(to, back);
  LinkNext(back, afterFrom);
  PairCoEdges(edge);
  return edge;
}

double LengthOfRing(MDLCoEdge* start) {
  double length = 0;
  for (MDLCoEdge* coedge : Ring(start)) length += MOD_EDGE(coedge->edge).length();
  return length;
}

/// Which of two rings has fewer coedges, in the time that the shorter one takes. A tie goes
/// by length, then against `b`.
MDLCoEdge* SmallerRing(MDLCoEdge* a, MDLCoEdge* b) {
  const MDLCoEdge *atA = a->next, *atB = b->next;
  while (atA != a && atB != b) atA = atA->next, atB = atB->next;
  if (atA != a) return b;
  if (atB != b) return a;
  return LengthOfRing(a) < LengthOfRing(b) - FR_KERN_RESABS ? a : b;
}

}  // namespace

int MilEulerOperators::CreateVertexSplitEdge(const MOD_COEDGE& c, MOD_VERTEX& newVertex, MOD_EDGE& newEdge) {
  const MDLCoEdge* coedge = Live(c);
  newVertex = MOD_VERTEX();
  newEdge = MOD_EDGE();
  if (!coedge || !IsManifold(coedge->edge)) return 0;
  MDLEdge* edge = coedge->edge;
  EditScope edit(edge->body);

  if (!edge->start) GiveVertex(edge);
  MDLVertex* vertex = NewVertex(edge->body);
  MDLEdge* piece = NewEdge(edge->body);
  SetEnds(piece, edge->start, vertex);
  SetEnd(edge, true, vertex);
  for (MDLCoEdge* side : edge->coedges) {
    MDLCoEdge* added = NewCoEdge(piece, side->loop, side->along);
    InsertAfter(side->along ? side->previous : side, added);
  }
  PairCoEdges(piece);
  edge->attributes.SplitTo(piece);

  newVertex = MOD_VERTEX(vertex);
  newEdge = MOD_EDGE(piece);
  return edit.Keep();
}

int MilEulerOperators::CreateEdgeAndVertex(const MOD_LOOP& l, const MOD_COEDGE& c, MOD_EDGE& newEdge,
                                           MOD_VERTEX& newVertex) {
  MDLLoop* loop = Live(l);
  MDLCoEdge* coedge = Live(c);
  newEdge = MOD_EDGE();
  newVertex = MOD_VERTEX();
  if (!loop || !coedge || coedge->loop != loop || !EndOf(coedge)) return 0;
  EditScope edit(loop->body);

  MDLVertex* tip = NewVertex(loop->body);
  MDLEdge* edge = NewEdge(loop->body);
  SetEnds(edge, EndOf(coedge), tip);
  MDLCoEdge* out = NewCoEdge(edge, loop, true);
  MDLCoEdge* back = NewCoEdge(edge, loop, false);
  InsertAfter(coedge, out);
  InsertAfter(out, back);
  PairCoEdges(edge);

  newEdge = MOD_EDGE(edge);
  newVertex = MOD_VERTEX(tip);
  return edit.Keep();
}

int MilEulerOperators::CreateEdgeSplitFaces(const MOD_LOOP& l, const MOD_VERTEX& from, const MOD_VERTEX& to,
                                            MOD_EDGE& newEdge) {
  MDLLoop* loop = Live(l);
  const MDLVertex *start = Live(from), *end = Live(to);
  newEdge = MOD_EDGE();
  if (!loop || !start || !end || start == end) return 0;
  MDLCoEdge *atStart = CornerAt(loop, start), *atEnd = CornerAt(loop, end);
  if (!atStart || !atEnd) return 0;
  EditScope edit(loop->body);

  MDLEdge* edge = Connect(atStart, atEnd);
  MDLCoEdge *own = edge->coedges[0], *other = edge->coedges[1];
  MDLCoEdge* cutOff = SmallerRing(own, other);
  MDLFace* piece = NewFace(loop->body);
  MoveRing(cutOff, NewLoop(piece));
  if (!loop->start) loop->start = cutOff == own ? other : own;
  loop->face->attributes.SplitTo(piece);

  newEdge = MOD_EDGE(edge);
  return edit.Keep();
}

int MilEulerOperators::CreateEdgeMergeLoops(const MOD_LOOP& l1, const MOD_LOOP& l2, const MOD_VERTEX& from,
                                            const MOD_VERTEX& to, MOD_EDGE& newEdge) {
  MDLLoop *kept = Live(l1), *gone = Live(l2);
  const MDLVertex *start = Live(from), *end = Live(to);
  newEdge = MOD_EDGE();
  if (!kept || !gone || kept == gone || kept->face != gone->face || !start || !end) return 0;
  MDLCoEdge *atStart = CornerAt(kept, start), *atEnd = CornerAt(gone, end);
  if (!atStart || !atEnd) return 0;
  EditScope edit(kept->body);

  MoveRing(atEnd, kept);
  KillEmpty(gone);
  newEdge = MOD_EDGE(Connect(atStart, atEnd));
  return edit.Keep();
}
