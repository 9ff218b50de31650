#include "cfl/clipper/clip_range.h"

#include <cmath>

namespace {

struct Stretch {
  double from = 0, to = 0;
  double Length() const { return std::abs(to - from); }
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
    if (back != point) end = nearest;
  }
  return {ends[0], ends[1]};
}

bool IsCliff(CflCoedgeType support) {
  return support == CflCoedgeType::Support2 || support == CflCoedgeType::Support3;
}

AFREntList<FRCOEDGE> Preferred(const AFREntList<FRCOEDGE>& coedges, const MOD_EDGE& edge) {
  AFREntList<FRCOEDGE> one;
  for (const MOD_COEDGE coedge : coedges) {
    if (coedge.edge() == edge) one.Append(coedge);
  }
  return one.Count() > 0 ? one : coedges;
}

}  // namespace

std::optional<ClipRange> FindClipRange(const CflFeatureData& blend, const MOD_EDGE& preferred) {
  for (const MOD_COEDGE first : Preferred(blend.GetSpringCoedges1(), preferred)) {
    for (const MOD_COEDGE second : Preferred(blend.GetSpringCoedges2(), preferred)) {
      const MOD_EDGE edge = first.edge();
      const Stretch stretch = Beside(edge, second.edge());
      if (stretch.Length() < FR_RESABS) continue;
      const auto at = [&](double part) { return stretch.from + part * (stretch.to - stretch.from); };
      ClipRange range;
      range.sides[0] = edge;
      range.sides[1] = second.edge();
      if (IsCliff(blend.GetSupportCoedgeType1()))
        range.cliff = range.sides[0];
      else if (IsCliff(blend.GetSupportCoedgeType2()))
        range.cliff = range.sides[1];
      edge.GetParamInfo(at(0.4), range.start, &range.startTangent);
      edge.GetParamInfo(at(0.5), range.middle);
      edge.GetParamInfo(at(0.6), range.end, &range.endTangent);
      return range;
    }
  }
  return std::nullopt;
}
