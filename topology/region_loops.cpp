#include "fr/topology/region.h"

// Chains the coedges on the border of a face set into closed loops, by links alone. Where more
// than two border edges meet at a vertex, a loop takes the first that it meets when it turns
// through the faces outside, so that every border coedge lies on exactly one loop.

namespace {

using Coedges = AFREntList<FRCOEDGE>;

/// Turns through the faces outside. Null where the turn ends at an open edge, even behind a border coedge:
/// one that comes from the other side of the open edge must not find the same one.
MOD_COEDGE NextOutside(const MOD_COEDGE& c, const Coedges& border) {
  const MOD_COEDGE across = c.partner();
  MOD_COEDGE found = across, next = across.previous().partner();
  for (; !next.isNULL() && next != across; next = next.previous().partner())
    if (found == across && border.Contains(next)) found = next;
  return next.isNULL() ? next : found;
}

/// Turns the other way, through the set's own faces.
MOD_COEDGE NextInside(const MOD_COEDGE& c, const Coedges& border) {
  MOD_COEDGE next = c.next();
  while (!border.Contains(next) && next != c) next = next.partner().next();
  return next;
}

/// The border coedge that follows at the end of `c`.
MOD_COEDGE NextOnBorder(const MOD_COEDGE& c, const Coedges& border) {
  const MOD_COEDGE outside = NextOutside(c, border);
  return outside.isNULL() ? NextInside(c, border) : outside;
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
