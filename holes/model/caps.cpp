#include "holes/model/caps.h"

#include <algorithm>

#include "topology/coedges.h"

namespace {

MILSurfaceType KindOf(const MOD_FACE& face) {
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  face.GetSimplifiedSurfaceType(kind, simplified);
  return kind;
}

/// Seen along the axis of the wall behind the rim, all of the face lies within so many times the rim's radius.
bool ReachesOnly(double times, const MOD_FACE& face, const MOD_COEDGE& rim) {
  FRPosition root;
  FRUnitVector axis;
  double radius = 0, halfAngle = 0;
  if (!rim.owner_face().GetSimplifiedConeParams(root, radius, halfAngle, axis)) return false;
  const auto reach = [&](const FRPosition& p) { return p.distance(p.project(root, axis)); };
  const double farthest = times * reach(rim.mid_pos()) + FR_SPLINE_POS_TOL;
  const std::vector<MOD_COEDGE> outline = CoedgesOf(face);
  return std::all_of(outline.begin(), outline.end(), [&](const MOD_COEDGE& side) {
    return reach(side.start_pos()) < farthest && reach(side.mid_pos()) < farthest;
  });
}

/// A larger ball is a hollow into which the hole runs.
bool ClosesEnd(const MOD_FACE& face, const MOD_COEDGE& rim) {
  return KindOf(face) == MILSurfaceType::sphere && ReachesOnly(1, face, rim);
}

/// A narrow face around the mouth. A flat one is the end of a thin wall, others belong to a hole or boss beside this
/// one.
bool BreaksMouth(const MOD_FACE& face, const MOD_COEDGE& rim) {
  constexpr double kNarrow = 1.5;
  const MILSurfaceType kind = KindOf(face);
  const bool isOther = kind == MILSurfaceType::plane || kind == MILSurfaceType::cone || kind == MILSurfaceType::sphere;
  return !isOther && ReachesOnly(kNarrow, face, rim);
}

}  // namespace

AFREntList<FRFACE> WithCaps(const AFREntList<FRFACE>& faces, FRHoleVolumeType type) {
  AFREntList<FRFACE> all = faces;
  for (const MOD_FACE wall : faces)
    for (const MOD_COEDGE& rim : CoedgesOf(wall)) {
      const MOD_FACE beyond = rim.owner_face_partner();
      if (beyond.isNULL() || all.Contains(beyond)) continue;
      const bool isInside = type == FRHoleVolumeType::Depression ? IsConcave(rim) : IsConvex(rim);
      if (isInside ? ClosesEnd(beyond, rim) : BreaksMouth(beyond, rim)) all.Append(beyond);
    }
  return all;
}
