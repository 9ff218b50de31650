#include "modeler/euler/euler_rings.h"

void InsertAfter(MDLCoEdge* at, MDLCoEdge* coedge) {
  MDLCoEdge* next = at->next;
  LinkNext(at, coedge);
  LinkNext(coedge, next);
}

void MoveRing(MDLCoEdge* first, MDLLoop* loop) {
  MDLLoop* former = first->loop;
  if (former == loop) return;
  Touch(former);
  Touch(loop);
  for (MDLCoEdge* coedge : Ring(first)) {
    MoveCoEdge(coedge, loop);
    if (former->start == coedge) former->start = nullptr;
  }
  if (!loop->start) loop->start = first;
}

void CloseOver(MDLCoEdge* a, MDLCoEdge* b) {
  MDLCoEdge *beforeA = a->previous, *afterA = a->next, *beforeB = b->previous, *afterB = b->next;
  if (IsAlone(a)) {
    LinkNext(beforeB, afterB);
  } else if (IsAlone(b)) {
    LinkNext(beforeA, afterA);
  } else {
    LinkNext(beforeA, afterB);
    LinkNext(beforeB, afterA);
  }
}

void KillIfFree(MDLVertex* vertex) {
  if (vertex && vertex->live && vertex->edges.empty()) Kill(vertex);
}

void KillWithFreeEnds(MDLEdge* edge) {
  MDLVertex *start = edge->start, *end = edge->end;
  while (!edge->coedges.empty()) Kill(edge->coedges.back());
  Kill(edge);
  KillIfFree(start);
  KillIfFree(end);
}

void KillEmpty(MDLLoop* loop) {
  Touch(loop);
  loop->start = nullptr;
  Kill(loop);
}

void SetEnd(MDLEdge* edge, bool atStart, MDLVertex* vertex) {
  SetEnds(edge, atStart ? vertex : edge->start, atStart ? edge->end : vertex);
}
