/*
 * Tests two coedges in turn for adjacency, for direction at their joint and for the faces across
 * their edges.
 */
#include "cfl/cache/tangent_continuation.h"

int CflIsTangentContinuation(const MOD_COEDGE& a, const MOD_COEDGE& b) {
  if (a.isNULL() || b.isNULL()) return 0;
  if (a.next() != b && a.previous() != b) return 0;
  // The arguments may come in either order; from here on the end of first meets the start of
  // second.
  const MOD_COEDGE& first = a.next() == b ? a : b;
  const MOD_COEDGE& second = a.next() == b ? b : a;
  if (!parallel(first.end_dir(), second.start_dir())) return 0;
  if (first.owner_face_partner() == second.owner_face_partner()) return 1;

  const MOD_COEDGE acrossFirst = first.partner(), acrossSecond = second.partner();
  if (acrossFirst.isNULL() || acrossSecond.isNULL()) return 0;
  // Partners run the opposite way, so the joint lies at the start of one and the end of the other.
  if (parallel(acrossFirst.start_norm(), acrossSecond.end_norm()) != 1) return 0;
  const mil_ed_convexity before = first.edge_end_convexity(), after = second.edge_start_convexity();
  return before != mil_ed_convexity::unknown && before == after;
}
