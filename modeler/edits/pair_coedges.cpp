#include <algorithm>
#include <cmath>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/edits/edit.h"
#include "modeler/records/guarded.h"

namespace {

constexpr double kTouching = 1e-4;  // radians: closer than this, faces leave the edge as one

/// A face at an edge: where it lies when turning about the edge, and where it bends to.
struct Sector {
  MDLCoEdge* coedge;
  double angle, bend;
};

Sector SectorOf(MDLCoEdge* coedge, const FRUnitVector& axis, const FRVector& first) {
  const CoEdgeFacts::Sample& middle = SampleAt(coedge, Place::middle);
  const FRUnitVector intoFace = normalise(middle.normal * middle.tangent);
  const double angle = std::atan2((first * intoFace) % axis, first % intoFace);
  const double t = (StartParameter(coedge) + EndParameter(coedge)) / 2;
  const double bend = Guarded([&] { return CurvatureAt(coedge, t, intoFace); });
  return {coedge, angle > -kTouching ? angle : angle + 2 * FR_PI, coedge->along ? -bend : bend};
}

/// In the order met when turning about the edge, its own coedge first. Faces that touch
/// along the edge, like those of two rollers, part by their curvature only.
std::vector<Sector> AroundEdge(const MDLEdge* edge) {
  const MDLCoEdge* own = edge->coedges.front();
  const CoEdgeFacts::Sample& middle = SampleAt(own, Place::middle);
  const FRUnitVector axis = own->along ? middle.tangent : -middle.tangent;
  std::vector<Sector> sectors;
  for (MDLCoEdge* coedge : edge->coedges) sectors.push_back(SectorOf(coedge, axis, middle.normal * middle.tangent));

  std::stable_sort(sectors.begin(), sectors.end(), [](const Sector& a, const Sector& b) { return a.angle < b.angle; });
  for (auto from = sectors.begin(); from != sectors.end();) {
    const auto to =
        std::find_if(from, sectors.end(), [&](const Sector& s) { return s.angle > from->angle + kTouching; });
    std::stable_sort(from, to, [](const Sector& a, const Sector& b) { return a.bend < b.bend; });
    from = to;
  }
  const auto isOwn = [&](const Sector& sector) { return sector.coedge == own; };
  std::rotate(sectors.begin(), std::find_if(sectors.begin(), sectors.end(), isOwn), sectors.end());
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
