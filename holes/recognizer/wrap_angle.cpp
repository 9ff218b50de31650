#include "holes/recognizer/wrap_angle.h"

#include <algorithm>
#include <cmath>

#include "holes/recognizer/wall_geometry.h"

namespace {

/// Points along a rim, close enough to tell which way it turns.
std::vector<FRPosition> RimPoints(const std::vector<MOD_COEDGE>& rim) {
  std::vector<FRPosition> points;
  if (rim.size() == 1) {
    double start = 0, end = 0;
    rim.front().start_end_params_pos(start, end);
    for (double part : {0.0, 0.25, 0.5, 0.75}) points.push_back(rim.front().param_pos(start + part * (end - start)));
    return points;
  }
  for (const MOD_COEDGE& coedge : rim) {
    points.push_back(coedge.start_pos());
    points.push_back(coedge.mid_pos());
  }
  return points;
}

struct Sweep {
  double angle = 0;
  std::vector<FRPosition> onAxis;
};

/// Points that go back and forth over one arc don't add up: only the span between the
/// largest and the smallest running sum counts.
Sweep SweepAbout(const std::vector<FRPosition>& points, const FRPosition& onAxis, const FRUnitVector& axis) {
  Sweep sweep;
  std::vector<FRUnitVector> spokes;
  for (const FRPosition& point : points) {
    const FRVector arm = point - onAxis;
    const FRUnitVector spoke = normalise(arm - axis * (arm % axis));
    if (spoke.len() == 0 && parallel(normalise(arm), axis))
      sweep.onAxis.push_back(point);
    else
      spokes.push_back(spoke);
  }
  double sum = 0, highest = 0, lowest = 0;
  for (std::size_t i = 0; i < spokes.size(); ++i) {
    const FRUnitVector &from = spokes[i], &to = spokes[(i + 1) % spokes.size()];
    const FRUnitVector about = normalise(from * to);
    if (about.len() == 0) continue;
    const double angle = std::acos(std::clamp(from % to, -1.0, 1.0));
    sum += about == axis ? angle : -angle;
    highest = std::max(highest, sum);
    lowest = std::min(lowest, sum);
  }
  sweep.angle = std::min(highest - lowest, kFullTurn);
  return sweep;
}

HoleSurfaceParams SurfaceOf(const MOD_COEDGE& rim) {
  HoleSurfaceParams params;
  GetFaceSurfaceParams(rim.owner_face(), GetFaceHoleType(rim.owner_face()), params);
  return params;
}

}  // namespace

double ComputeWrapAngle(const FRBoundary& boundary, FRHoleRecogInfo& info) {
  AFRList<FRFin*> fins;
  boundary.GetFins(fins);
  std::vector<MOD_COEDGE> rim;
  for (const FRFin* fin : fins)
    if (fin) rim.push_back(fin->GetCoedge());
  if (rim.empty()) return 0.0;
  const HoleSurfaceParams surface = SurfaceOf(rim.front());
  const Sweep sweep = SweepAbout(RimPoints(rim), surface.position, surface.axis.len() == 0 ? info.Axis : surface.axis);
  if (!sweep.onAxis.empty()) {
    info.AxisPointFound = true;
    info.AxisPoint = sweep.onAxis.back();
  }
  return sweep.angle;
}

double ComputeFeatureWrapAngle(const FRHoleFeature* feature, const MODENT_LIST& coedges) {
  if (!feature || !feature->GetParam() || coedges.num_ents() == 0) return 0.0;
  std::vector<MOD_COEDGE> rim;
  for (const MOD_COEDGE coedge : coedges) rim.emplace_back(coedge);
  return SweepAbout(RimPoints(rim), SurfaceOf(rim.front()).position, feature->GetParam()->Axis()).angle;
}
