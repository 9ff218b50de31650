#include "holes/model/caps.h"

#include <algorithm>

#include "topology/coedges.h"

namespace {

/// Flat, conical and round bottoms belong to the hole or to a pocket: hosts name them, or leave them out.
bool IsBall(const MOD_FACE& face) {
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  return face.GetSimplifiedSurfaceType(kind, simplified) && kind == MILSurfaceType::sphere;
}

/// A hollow into which a hole runs reaches beyond the hole.
bool IsNoWider(const MOD_FACE& cap, const MOD_COEDGE& rim) {
  FRPosition root;
  FRUnitVector axis;
  double radius = 0, halfAngle = 0;
  if (!rim.owner_face().GetSimplifiedConeParams(root, radius, halfAngle, axis)) return false;
  const auto reach = [&](const FRPosition& p) { return p.distance(p.project(root, axis)); };
  const double widest = reach(rim.mid_pos()) + FR_SPLINE_POS_TOL;
  const std::vector<MOD_COEDGE> outline = CoedgesOf(cap);
  return std::all_of(outline.begin(), outline.end(), [&](const MOD_COEDGE& side) {
    return reach(side.start_pos()) < widest && reach(side.mid_pos()) < widest;
  });
}

}  // namespace

AFREntList<FRFACE> WithCaps(const AFREntList<FRFACE>& faces, FRHoleVolumeType type) {
  AFREntList<FRFACE> all = faces;
  for (const MOD_FACE wall : faces)
    for (const MOD_COEDGE& rim : CoedgesOf(wall)) {
      const MOD_FACE beyond = rim.owner_face_partner();
      const bool closes = type == FRHoleVolumeType::Depression ? IsConcave(rim) : IsConvex(rim);
      if (!closes || beyond.isNULL() || all.Contains(beyond)) continue;
      if (IsBall(beyond) && IsNoWider(beyond, rim)) all.Append(beyond);
    }
  return all;
}
