#include "modeler/euler/euler_rings.h"

// Edges that go, so that the faces on their two sides become one.

namespace {

/// The loops of both coedges consist of the same edge, or the same two.
bool AreOneRing(const MDLCoEdge* a, const MDLCoEdge* b) {
  if (IsAlone(a) || IsAlone(b)) return IsAlone(a) && IsAlone(b);
  return a->next->next == a && b->next->next == b && a->next->edge == b->next->edge;
}

/// Where sheets touch, other faces may go on along the edge.
void KillRing(MDLCoEdge* a, MDLCoEdge* b) {
  MDLEdge* edges[] = {a->edge, a->next->edge};
  MDLCoEdge* sides[] = {a, a->next, b, b->next};
  KillEmpty(a->loop);
  KillEmpty(b->loop);
  for (MDLCoEdge* side : sides) Kill(side);
  for (MDLEdge* edge : edges) {
    if (!edge->live) continue;
    edge->coedges.empty() ? KillWithFreeEnds(edge) : PairCoEdges(edge);
  }
}

/// Goes on with a loop whose edge `gone` was taken out: it starts at `rest` if it has to
/// start anew, and ends when nothing is left.
void GoOn(MDLLoop* loop, const MDLEdge* gone, MDLCoEdge* rest) {
  if (!rest) return KillEmpty(loop);
  if (loop->start && loop->start->edge != gone) return;
  Touch(loop);
  loop->start = rest;
}

/// Takes out an edge that has different loops on its sides. What is left of them is one
/// ring and belongs to the loop of `b`.
void JoinLoops(MDLCoEdge* a, MDLCoEdge* b) {
  MDLLoop *gone = a->loop, *kept = b->loop;
  MDLCoEdge* rest = !IsAlone(b) ? b->next : !IsAlone(a) ? a->next : nullptr;
  MoveRing(a, kept);
  KillEmpty(gone);
  CloseOver(a, b);
  GoOn(kept, a->edge, rest);
}

/// Takes out an edge that has one loop on both sides. The loop keeps what comes behind `b`;
/// the part behind `a` becomes a new one, unless either part is only the end of a spur.
MDLLoop* SplitLoop(MDLCoEdge* a, MDLCoEdge* b) {
  MDLLoop *loop = a->loop, *cutOff = nullptr;
  MDLCoEdge* afterA = a->next == b ? nullptr : a->next;
  MDLCoEdge* afterB = b->next == a ? nullptr : b->next;
  CloseOver(a, b);
  if (afterA && afterB) MoveRing(afterA, cutOff = NewLoop(loop->face));
  GoOn(loop, a->edge, afterB ? afterB : afterA);
  return cutOff;
}

int Merge(const MOD_EDGE& e, const MOD_FACE& absorbed) {
  const MDLEdge* edge = Live(e);
  MDLFace* gone = Live(absorbed);
  if (!edge || !gone || edge->coedges.size() != 2) return 0;
  MDLCoEdge *inner = edge->coedges[0], *outer = edge->coedges[1];
  if (inner->loop->face != gone) std::swap(inner, outer);
  MDLFace* kept = outer->loop->face;
  if (inner->loop->face != gone || kept == gone) return 0;
  EditScope edit(gone->body);

  if (AreOneRing(inner, outer)) {
    KillRing(inner, outer);
  } else {
    JoinLoops(inner, outer);
    KillWithFreeEnds(inner->edge);
  }
  while (gone->loops) MoveLoop(gone->loops, kept);
  Kill(gone);
  return edit.Keep();
}

}  // namespace

int MilEulerOperators::DeleteEdgeMergeFaces(const MOD_EDGE& e, const MOD_FACE& gone) {
  return Merge(e, gone);
}

int MilEulerOperators::DeleteRingEdgeMergeFaces(const MOD_EDGE& e, const MOD_FACE& gone) {
  return Merge(e, gone);
}

int MilEulerOperators::DeleteEdgeSplitLoop(const MOD_EDGE& e, MOD_LOOP& newLoop) {
  MDLEdge* edge = Live(e);
  newLoop = MOD_LOOP();
  if (!edge || edge->coedges.size() != 2) return 0;
  MDLCoEdge *own = edge->coedges[0], *other = edge->coedges[1];
  if (own->loop->face != other->loop->face) return 0;
  EditScope edit(edge->body);

  MDLLoop* cutOff = nullptr;
  if (own->loop == other->loop)
    cutOff = SplitLoop(own, other);
  else  // the edge was a cut through a face that closes on itself
    JoinLoops(own, other);
  KillWithFreeEnds(edge);
  newLoop = MOD_LOOP(cutOff);
  return edit.Keep();
}
