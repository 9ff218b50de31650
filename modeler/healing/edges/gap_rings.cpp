#include <algorithm>

#include "modeler/healing/edges/gap.h"
#include "modeler/records/facts.h"

namespace {

bool IsBorder(const MDLCoEdge* coedge, const FaceSet& gone) {
  return gone.count(coedge->partner[0]->loop->face) > 0;
}

bool IsFreeForm(const GapArm& arm) {
  return FormOf(arm.before).kind == MILSurfaceType::general;
}

}  // namespace

// At the end of each border edge one turns about the vertex, through the faces that stay,
// until the border goes on. The edges passed on the way are the arms.
bool FindGapRings(const FaceGroup& gone, const FaceSet& set, std::vector<GapRing>& rings) {
  std::vector<MDLCoEdge*> border;
  for (const MDLFace* face : gone)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) {
        if (!coedge->partner[0] || coedge->edge->coedges.size() != 2) return false;
        if (!set.count(coedge->partner[0]->loop->face)) border.push_back(coedge->partner[0]);
      }
  constexpr int kMostFreeForms = 40;
  int freeForms = 0;
  std::unordered_set<const MDLCoEdge*> seen;
  for (MDLCoEdge* first : border) {
    if (seen.count(first)) continue;
    GapRing ring;
    ring.face = first->loop->face;
    for (MDLCoEdge* at = first; seen.insert(at).second;) {
      ring.border.push_back(at);
      for (at = at->next; !at->partner[0] || !IsBorder(at, set); at = at->partner[0]->next) {
        if (!at->partner[0] || at->edge->coedges.size() != 2) return false;
        ring.arms.emplace_back();
        ring.arms.back().before = at->loop->face;
        ring.arms.back().after = at->partner[0]->loop->face;
        ring.arms.back().out = at;
        ring.arms.back().arriving = ring.border.back();
      }
      for (auto arm = ring.arms.rbegin(); arm != ring.arms.rend() && !arm->leaving; ++arm) arm->leaving = at;
    }
    freeForms += std::count_if(ring.arms.begin(), ring.arms.end(), IsFreeForm);
    if (freeForms > kMostFreeForms) return false;
    rings.push_back(std::move(ring));
  }
  return true;
}
