#include "pockets/pool/pocket_util.h"

namespace {

/// Whether two points lie on one line along the direction; an outline may not have moved at all.
int AreInLine(const FRPosition& a, const FRPosition& b, const FRUnitVector& direction, double tolerance) {
  return a == b || 1 - std::fabs(normalise(a - b) % direction) < tolerance;
}

/// The edge whose middle lies along the direction from that of the other, the straightest above all.
MOD_EDGE FindMovedEdge(const MOD_EDGE& edge, const MODENT_LIST& candidates, const FRUnitVector& direction) {
  const FRPosition middle = edge.mid_pos();
  for (double tolerance = FR_RESNOR; tolerance < FR_RESABS; tolerance *= 10) {
    for (const MOD_EDGE candidate : candidates)
      if (AreInLine(middle, candidate.mid_pos(), direction, tolerance)) return candidate;
  }
  return {};
}

}  // namespace

void McPocketUtil::MatchProfileEdges(const MODENT_LIST& source, MODENT_LIST& target,
                                     const FRMap<FREDGE, FRFACE>& sourceFaces, FRMap<FREDGE, FRFACE>& targetFaces,
                                     const FRUnitVector& direction) const {
  if (source.num_ents() != target.num_ents()) return;
  for (const MOD_EDGE edge : source) {
    const MOD_EDGE moved = FindMovedEdge(edge, target, direction);
    if (moved.isNULL()) continue;
    if (const FRFACE* face = sourceFaces.Find(edge)) targetFaces[moved] = *face;
    target.remove(moved);
  }
}
