#include <algorithm>

#include "modeler/healing/edges/gap.h"

// Along a blend the border runs on both sides. At its end one crosses over to the other side, turns there to the next
// blend, and so comes back to where one started. A patch that leans on one face only has no other side: it fills the
// corner, and one passes it by. A wall that ends a blend makes no knot.

namespace {

using Before = std::unordered_map<const MDLCoEdge*, MDLCoEdge*>;

/// The side of the border that leads away on the other side of the blend, or the same of a patch that has no other;
/// null where there is none.
MDLCoEdge* FindAcross(const MDLCoEdge* in, const Before& before) {
  const auto isBorder = [&](const MDLCoEdge* coedge) { return before.count(coedge->partner[0]) > 0; };
  const MDLCoEdge* at = in->partner[0]->previous;
  if (isBorder(at)) return nullptr;
  while (!isBorder(at)) at = at->previous;
  return at->partner[0];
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
      std::vector<MDLCoEdge*> patches;
      while (seen.insert(in).second && (out = FindAcross(in, before))) {
        if (out == in) {
          patches.insert(patches.begin(), in);
        } else {
          knot.blends.push_back({in, out, std::move(patches)});
          patches.clear();
        }
        in = before[out];
      }
      if (in != first || !out || knot.blends.empty()) continue;
      std::vector<MDLCoEdge*>& rest = knot.blends.front().patches;
      rest.insert(rest.begin(), patches.begin(), patches.end());
      std::reverse(knot.blends.begin(), knot.blends.end());
      knots.push_back(std::move(knot));
    }
  return knots;
}
