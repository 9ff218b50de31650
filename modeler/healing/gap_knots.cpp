#include <algorithm>

#include "modeler/healing/gap.h"

// Along a blend the border runs on both sides. At its end one crosses over to the other side, turns there to the next
// blend, and so comes back to where one started. A wall that ends a blend makes no knot.

namespace {

using Before = std::unordered_map<const MDLCoEdge*, MDLCoEdge*>;

/// The side of the border that leads away on the other side of the blend; null where there is none.
MDLCoEdge* FindAcross(const MDLCoEdge* in, const Before& before) {
  const auto isBorder = [&](const MDLCoEdge* coedge) { return before.count(coedge->partner[0]) > 0; };
  const MDLCoEdge* at = in->partner[0]->previous;
  if (isBorder(at)) return nullptr;
  while (!isBorder(at)) at = at->previous;
  return at->partner[0] == in ? nullptr : at->partner[0];
}

}  // namespace

std::vector<GapKnot> FindGapKnots(const std::vector<GapRing>& rings) {
  Before before;  // on the border
  for (const GapRing& ring : rings)
    for (std::size_t i = 0; i < ring.border.size(); ++i)
      before[ring.border[(i + 1) % ring.border.size()]] = ring.border[i];
  std::vector<GapKnot> knots;
  std::unordered_set<const MDLCoEdge*> seen;
  for (const GapRing& ring : rings)
    for (MDLCoEdge* first : ring.border) {
      GapKnot knot;
      MDLCoEdge *in = first, *out = nullptr;
      while (seen.insert(in).second && (out = FindAcross(in, before))) {
        knot.blends.push_back({in, out});
        in = before[out];
      }
      if (in != first || !out) continue;
      std::reverse(knot.blends.begin(), knot.blends.end());
      knots.push_back(std::move(knot));
    }
  return knots;
}
