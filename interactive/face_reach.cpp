#include "interactive/face_reach.h"

#include <algorithm>
#include <cmath>

/// Nearest to a point far out.
FRPosition TipOf(const MOD_FACE& face, const FRUnitVector& direction) {
  constexpr double kFar = 1e4;  // times the face's size
  const FRBox box = face.get_box();
  return face.get_closest_point(face.get_point_on_face() + direction * (kFar * box.low().distance(box.high())));
}

CoedgeReach FullReachOf(const MOD_FACE& face, const FRUnitVector& along) {
  MODENT_LIST coedges;
  face.GetAllCoedges(coedges);
  const CoedgeReach edges = ReachAlong(coedges, along);
  if (face.is_planar()) return edges;
  return {std::min(edges.low, (TipOf(face, -along) - FRPosition()) % along),
          std::max(edges.high, (TipOf(face, along) - FRPosition()) % along)};
}

CoedgeReach FullReachOf(const AFREntList<FRFACE>& faces, const FRUnitVector& along) {
  CoedgeReach reach{HUGE_VAL, -HUGE_VAL};
  for (const MOD_FACE face : faces) {
    const CoedgeReach own = FullReachOf(face, along);
    reach = {std::min(reach.low, own.low), std::max(reach.high, own.high)};
  }
  return reach;
}
