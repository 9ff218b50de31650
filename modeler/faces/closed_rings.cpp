#include "modeler/faces/closed_rings.h"

#include "modeler/records/records.h"

namespace {

bool Follows(const MDLCoEdge* next, const MDLCoEdge* coedge) {
  return next && next->live && next->previous == coedge && next->loop == coedge->loop && next->edge &&
         next->edge->live && EndOf(coedge) == StartOf(next);
}

}  // namespace

// Each step back is checked too, so a way that turns back into its middle is noticed there.
bool IsClosedRing(const MDLLoop* loop) {
  const MDLCoEdge* coedge = loop->start;
  if (!coedge || !coedge->live || coedge->loop != loop) return false;
  do {
    if (!Follows(coedge->next, coedge)) return false;
    coedge = coedge->next;
  } while (coedge != loop->start);
  return true;
}
