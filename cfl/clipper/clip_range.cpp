/*
 * Finds where a blend can be cut: it pairs the edges along its two sides, takes the first pair
 * that lie opposite each other over some length, and returns the middle part of that stretch.
 * Positions and tangents are measured on the first side, while the box also takes in the second.
 */
#include "cfl/clipper/clip_range.h"

#include <cmath>

namespace {

struct Stretch {
  double from = 0, to = 0;
  double Length() const { return std::abs(to - from); }
  double At(double part) const { return from + part * (to - from); }
};

/// The stretch of an edge that another one lies beside: its ends, or the points nearest to the other's ends.
Stretch Beside(const MOD_EDGE& edge, const MOD_EDGE& other) {
  double ends[2];
  edge.GetStartEndParamsPos(ends[0], ends[1]);
  for (double& end : ends) {
    FRPosition point, opposite, back;
    double nearest = end;
    edge.GetParamInfo(end, point);
    other.getClosestPointOn(point, opposite);
    edge.getClosestPointOn(opposite, back, &nearest);
    // On an edge from 0 to 10 whose other side only lies beside 4 to 10, the point at 0 comes back
    // at 4, so the stretch is 4 to 10. Sides that merely follow one another bring both ends to one
    // point.
    if (back != point) end = nearest;
  }
  return {ends[0], ends[1]};
}

bool IsCliff(CflCoedgeType support) {
  return support == CflCoedgeType::Support2 || support == CflCoedgeType::Support3;
}

/// The stretch of both sides, and as much around them that a blend and some of its supports lie in it.
FRBox Surroundings(const MOD_EDGE& edge, const Stretch& stretch, const MOD_EDGE& across) {
  constexpr int kSteps = 8;
  constexpr double kOfWidth = 1;
  FRBox box;
  double width = 0;
  for (int i = 0; i <= kSteps; ++i) {
    FRPosition point, opposite;
    edge.GetParamInfo(stretch.At(double(i) / kSteps), point);
    across.getClosestPointOn(point, opposite);
    box |= FRBox(point, opposite);
    width = std::max(width, point.distance(opposite));
  }
  return box.expand(kOfWidth * width);
}

AFREntList<FRCOEDGE> Preferred(const AFREntList<FRCOEDGE>& coedges, const MOD_EDGE& edge) {
  AFREntList<FRCOEDGE> one;
  for (const MOD_COEDGE coedge : coedges) {
    if (coedge.edge() == edge) one.Append(coedge);
  }
  // A side without the preferred edge keeps all its coedges, so the preference narrows the search
  // but doesn't empty it.
  return one.Count() > 0 ? one : coedges;
}

}  // namespace

std::optional<ClipRange> FindClipRange(const CflFeatureData& blend, const MOD_EDGE& preferred) {
  for (const MOD_COEDGE first : Preferred(blend.GetSpringCoedges1(), preferred)) {
    for (const MOD_COEDGE second : Preferred(blend.GetSpringCoedges2(), preferred)) {
      const MOD_EDGE edge = first.edge();
      const Stretch stretch = Beside(edge, second.edge());
      if (stretch.Length() < FR_RESABS) continue;
      ClipRange range;
      range.sides[0] = edge;
      range.sides[1] = second.edge();
      if (IsCliff(blend.GetSupportCoedgeType1()))
        range.cliff = range.sides[0];
      else if (IsCliff(blend.GetSupportCoedgeType2()))
        range.cliff = range.sides[1];
      // The middle fifth: a stretch from 0 to 10 is cut from 4 to 6, with the middle at 5.
      const Stretch cut{stretch.At(0.4), stretch.At(0.6)};
      // The clipper cuts its box with planes through start and end, square to these tangents.
      edge.GetParamInfo(cut.from, range.start, &range.startTangent);
      edge.GetParamInfo(cut.At(0.5), range.middle);
      edge.GetParamInfo(cut.to, range.end, &range.endTangent);
      range.surroundings = Surroundings(edge, cut, second.edge());
      return range;
    }
  }
  return std::nullopt;
}
