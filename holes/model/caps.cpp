#include "holes/model/caps.h"

#include <algorithm>
#include <optional>

#include "topology/coedges.h"

namespace {

MILSurfaceType KindOf(const MOD_FACE& face) {
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  face.GetSimplifiedSurfaceType(kind, simplified);
  return kind;
}

struct Axis {
  FRPosition root;
  FRUnitVector direction;
  double DistanceTo(const FRPosition& p) const { return p.distance(p.project(root, direction)); }
};

std::optional<Axis> AxisOf(const MOD_FACE& wall) {
  Axis axis;
  double radius = 0, halfAngle = 0;
  if (!wall.GetSimplifiedConeParams(axis.root, radius, halfAngle, axis.direction)) return {};
  return axis;
}

/// Seen along the axis, all of the face lies within so many times the rim's radius.
bool ReachesOnly(double times, const MOD_FACE& face, const MOD_COEDGE& rim, const Axis& axis) {
  const double farthest = times * axis.DistanceTo(rim.mid_pos()) + FR_SPLINE_POS_TOL;
  const std::vector<MOD_COEDGE> outline = CoedgesOf(face);
  return std::all_of(outline.begin(), outline.end(), [&](const MOD_COEDGE& side) {
    return axis.DistanceTo(side.start_pos()) < farthest && axis.DistanceTo(side.mid_pos()) < farthest;
  });
}

/// Where the face is one of several pieces around the axis, its sides towards the others start at the wall.
double DistanceOfSide(const MOD_COEDGE& side, const Axis& axis) {
  return std::min(
      {axis.DistanceTo(side.start_pos()), axis.DistanceTo(side.mid_pos()), axis.DistanceTo(side.end_pos())});
}

MOD_COEDGE FarthestSide(const MOD_FACE& face, const Axis& axis) {
  const std::vector<MOD_COEDGE> outline = CoedgesOf(face);
  return *std::max_element(outline.begin(), outline.end(), [&](const MOD_COEDGE& a, const MOD_COEDGE& b) {
    return DistanceOfSide(a, axis) < DistanceOfSide(b, axis);
  });
}

/// A larger ball is a hollow into which the hole runs.
bool ClosesEnd(const MOD_FACE& face, const MOD_COEDGE& rim, const Axis& axis) {
  return KindOf(face) == MILSurfaceType::sphere && ReachesOnly(1, face, rim, axis);
}

/// A narrow face around the mouth that bends alike towards the wall and the face into which the hole opens. What the
/// hole has only cut into, such as the round foot of a post, doesn't. A flat one is the end of a thin wall, others
/// belong to a hole or boss beside this one.
bool BreaksMouth(const MOD_FACE& face, const MOD_COEDGE& rim, const Axis& axis) {
  constexpr double kNarrow = 1.5;
  const MILSurfaceType kind = KindOf(face);
  const bool isOther = kind == MILSurfaceType::plane || kind == MILSurfaceType::cone || kind == MILSurfaceType::sphere;
  if (isOther || !ReachesOnly(kNarrow, face, rim, axis)) return false;
  const MOD_COEDGE border = FarthestSide(face, axis);
  return border.owner_face_partner() != rim.owner_face() && border.edge_mid_convexity() == rim.edge_mid_convexity();
}

}  // namespace

AFREntList<FRFACE> WithCaps(const AFREntList<FRFACE>& faces, FRHoleVolumeType type) {
  AFREntList<FRFACE> all = faces;
  for (const MOD_FACE wall : faces) {
    const std::optional<Axis> axis = AxisOf(wall);
    if (!axis) continue;
    for (const MOD_COEDGE& rim : CoedgesOf(wall)) {
      const MOD_FACE beyond = rim.owner_face_partner();
      if (beyond.isNULL() || all.Contains(beyond)) continue;
      const bool isInside = type == FRHoleVolumeType::Depression ? IsConcave(rim) : IsConvex(rim);
      if (isInside ? ClosesEnd(beyond, rim, *axis) : BreaksMouth(beyond, rim, *axis)) all.Append(beyond);
    }
  }
  return all;
}
