#include "fr/topology/region.h"

// Chains the coedges on the border of a face set into closed loops, by links alone. Where more
// than two border edges meet at a vertex, a loop takes the first that it meets when it turns
// through the faces outside, so that every border coedge lies on exactly one loop.

namespace {

using Coedges = AFREntList<FRCOEDGE>;

/// The border coedge that follows at the end of `c`.
MOD_COEDGE NextOnBorder(const MOD_COEDGE& c, const Coedges& border) {
  const MOD_COEDGE across = c.partner();
  MOD_COEDGE next = across.previous().partner();
  while (!next.isNULL() && !border.Contains(next) && next != across) next = next.previous().partner();
  if (!next.isNULL()) return next;

  // The turn ended at an open edge: go the other way round, through the set's own faces.
  next = c.next();
  while (!border.Contains(next) && next != c) next = next.partner().next();
  return next;
}

Coedges TakeLoop(const Coedges& border, Coedges& waiting) {
  Coedges loop;
  for (MOD_COEDGE c = waiting[0]; waiting.Remove(c); c = NextOnBorder(c, border)) loop.Append(c);
  return loop;
}

}  // namespace

AFRList<FRBoundary*> FRRegion::ComputeLoops(const AFREntList<FRCOEDGE>& coedges) {
  Coedges border;
  for (const MOD_COEDGE c : coedges) {
    if (!coedges.Contains(c.partner())) border.AddUnique(c);
  }
  AFRList<FRBoundary*> loops;
  for (Coedges waiting = border; waiting.Count();) loops.Append(new FRBoundary(TakeLoop(border, waiting)));
  return loops;
}
