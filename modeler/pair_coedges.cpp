#include <algorithm>
#include <cmath>

#include "modeler/coedge_samples.h"
#include "modeler/edit.h"

namespace {

/// A face at an edge: where it lies when turning about the edge.
struct Sector {
  MDLCoEdge* coedge;
  double angle;
};

std::vector<Sector> AroundEdge(const MDLEdge* edge) {
  FRUnitVector axis, first;
  std::vector<Sector> sectors;
  for (MDLCoEdge* coedge : edge->coedges) {
    const CoEdgeFacts::Sample& middle = SampleAt(coedge, Place::middle);
    const FRVector intoFace = middle.normal * middle.tangent;
    if (sectors.empty()) {
      axis = coedge->along ? middle.tangent : -middle.tangent;
      first = normalise(intoFace);
    }
    const double angle = std::atan2((first * intoFace) % axis, first % intoFace);
    sectors.push_back({coedge, sectors.empty() || angle >= 0 ? std::max(angle, 0.0) : angle + 2 * FR_PI});
  }
  std::stable_sort(sectors.begin() + 1, sectors.end(),
                   [](const Sector& a, const Sector& b) { return a.angle < b.angle; });
  return sectors;
}

}  // namespace

// Turning about the edge's direction, a face whose coedge runs along the edge has its
// material behind it and air ahead; one whose coedge runs against it the other way round.
void PairCoEdges(MDLEdge* edge) {
  Touch(edge);
  std::stable_partition(edge->coedges.begin(), edge->coedges.end(), [](const MDLCoEdge* c) { return c->along; });
  for (MDLCoEdge* coedge : edge->coedges) {
    Touch(coedge);
    coedge->partner[0] = coedge->partner[1] = nullptr;
  }
  const auto pair = [](MDLCoEdge* a, MDLCoEdge* b, int side) {
    if (a->along == b->along) return;
    a->partner[side] = b;
    b->partner[side] = a;
  };
  if (edge->coedges.size() == 2) {
    for (int side : {0, 1}) pair(edge->coedges[0], edge->coedges[1], side);
    return;
  }
  if (edge->coedges.size() < 2) return;
  const std::vector<Sector> sectors = AroundEdge(edge);
  for (std::size_t i = 0; i < sectors.size(); ++i) {
    MDLCoEdge* behind = sectors[i].coedge;
    MDLCoEdge* ahead = sectors[(i + 1) % sectors.size()].coedge;
    pair(behind, ahead, behind->along ? 1 : 0);
  }
  for (std::size_t i = 0; i < sectors.size(); ++i) edge->coedges[i] = sectors[i].coedge;
}
