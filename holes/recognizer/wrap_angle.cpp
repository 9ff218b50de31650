/*
 * Measures how far a wall turns about its axis by adding up signed angles between points along its
 * rims. RimPoints samples a rim, and SweepAbout turns the samples into spokes square to the axis
 * and keeps the extremes of their running sum. ComputeWrapAngle uses that span directly for one
 * boundary. ComputeFeatureWrapAngle instead places the span of each outer loop on a common circle,
 * where CoveredArcs counts overlaps once.
 */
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
    // A lone closed coedge starts and ends at one point. Quarter points give four steps of a
    // quarter turn, counting the one back to the start, where two opposite points would show no
    // direction.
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
  double Angle() const { return std::min(highest - lowest, kFullTurn); }

  FRUnitVector first;  // from the axis to the first point; the angles count from there
  double lowest = 0, highest = 0;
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
  if (!spokes.empty()) sweep.first = spokes.front();
  double sum = 0;
  for (std::size_t i = 0; i < spokes.size(); ++i) {
    const FRUnitVector &from = spokes[i], &to = spokes[(i + 1) % spokes.size()];
    const FRUnitVector about = normalise(from * to);
    // Spokes that coincide or oppose each other give no turning direction and add nothing, so
    // neighbouring samples should lie less than half a turn apart.
    if (about.len() == 0) continue;
    const double angle = std::acos(std::clamp(from % to, -1.0, 1.0));
    // A quarter shell runs from 0 up to 90 degrees along one rim and back along the other: the sum
    // ends at 0, but its highest value of 90 remains.
    sum += about == axis ? angle : -angle;
    sweep.highest = std::max(sweep.highest, sum);
    sweep.lowest = std::min(sweep.lowest, sum);
  }
  return sweep;
}

HoleSurfaceParams SurfaceOf(const MOD_COEDGE& rim) {
  HoleSurfaceParams params;
  GetFaceSurfaceParams(rim.owner_face(), GetFaceHoleType(rim.owner_face()), params);
  return params;
}

}  // namespace

double ComputeWrapAngle(const FRBoundary& boundary, FRHoleRecogInfo& info) {
  const std::vector<MOD_COEDGE> rim = RimOf(boundary);
  if (rim.empty()) return 0.0;
  const HoleSurfaceParams surface = SurfaceOf(rim.front());
  // A sphere has no axis of its own, so info.Axis must be set before for one.
  const Sweep sweep = SweepAbout(RimPoints(rim), surface.position, surface.axis.len() == 0 ? info.Axis : surface.axis);
  if (!sweep.onAxis.empty()) {
    info.AxisPointFound = true;
    info.AxisPoint = sweep.onAxis.back();
  }
  return sweep.Angle();
}

namespace {

/// The stretches of the circle that are covered, each as the angles where it begins and ends.
class CoveredArcs {
 public:
  void Add(double begin, double angle) {
    if (begin < 0) begin += kFullTurn;
    // An arc from 5.5 over 1.5 would end at 7.0; it is stored as 5.5 to 6.283 and 0 to about
    // 0.717.
    const double end = begin + angle;
    m_arcs.emplace_back(begin, std::min(end, kFullTurn));
    if (end > kFullTurn) m_arcs.emplace_back(0, end - kFullTurn);
  }
  double Angle() {
    std::sort(m_arcs.begin(), m_arcs.end());
    double sum = 0, covered = 0;
    for (const auto& [begin, end] : m_arcs) {
      // Only what reaches past the arcs before it counts: 0 to 2, 1 to 3 and 5 to 6 add 2, 1 and
      // 1. This relies on the sorting by begin.
      sum += std::max(0.0, end - std::max(begin, covered));
      covered = std::max(covered, end);
    }
    return sum;
  }

 private:
  std::vector<std::pair<double, double>> m_arcs;
};

std::vector<MOD_COEDGE> RimOf(const MOD_LOOP& loop) {
  MODENT_LIST coedges;
  loop.all_coedges(coedges);
  return {coedges.begin(), coedges.end()};
}

}  // namespace

double ComputeFeatureWrapAngle(const AFREntList<FRFACE>& wall, const FRPosition& onAxis, const FRUnitVector& axis) {
  CoveredArcs arcs;
  FRUnitVector zero;
  for (const MOD_FACE face : wall)
    for (MOD_LOOP loop = face.loop(); loop.data() && loop.external(); loop = loop.next()) {
      const Sweep sweep = SweepAbout(RimPoints(RimOf(loop)), onAxis, axis);
      if (zero.len() == 0) zero = sweep.first;
      // Each sweep counts from its own first spoke, so that spoke's angle from the common zero is
      // added. A loop that starts at 90 degrees and sweeps down to -90 begins at 0.
      const double first = std::atan2((zero * sweep.first) % axis, zero % sweep.first);
      arcs.Add(std::remainder(first + sweep.lowest, kFullTurn), sweep.Angle());
    }
  return arcs.Angle();
}
