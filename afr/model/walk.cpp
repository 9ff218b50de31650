/*
 * Gathers a loop's nonfillet coedges until the walk returns to its start or meets null; no loop
 * gives an empty vector.
 */
#include "afr/model/walk.h"

std::vector<AFR_COEDGE*> RingThroughFillets(const AFR_LOOP* loop) {
  std::vector<AFR_COEDGE*> ring;
  AFR_COEDGE* const first = loop ? loop->first_nonfillet_coedge() : nullptr;
  for (AFR_COEDGE* coedge = first; coedge; coedge = coedge->nonfillet_next()) {
    if (coedge == first && !ring.empty()) break;
    ring.push_back(coedge);
  }
  return ring;
}
