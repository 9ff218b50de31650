#include "afr/model/walk.h"

namespace {

template <class Step>
std::vector<AFR_COEDGE*> WalkRound(AFR_COEDGE* first, Step next) {
  std::vector<AFR_COEDGE*> ring;
  for (AFR_COEDGE* coedge = first; coedge; coedge = next(*coedge)) {
    if (!ring.empty() && coedge == first) break;
    ring.push_back(coedge);
  }
  return ring;
}

}  // namespace

std::vector<AFR_COEDGE*> Ring(const AFR_LOOP* loop) {
  return WalkRound(loop ? loop->first_coedge() : nullptr, [](const AFR_COEDGE& coedge) { return coedge.next(); });
}

std::vector<AFR_COEDGE*> RingThroughFillets(const AFR_LOOP* loop) {
  return WalkRound(loop ? loop->first_nonfillet_coedge() : nullptr,
                   [](const AFR_COEDGE& coedge) { return coedge.nonfillet_next(); });
}
