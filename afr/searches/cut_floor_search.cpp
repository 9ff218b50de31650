#include <algorithm>

#include "afr/adjacency.h"
#include "afr/features/confirmation.h"
#include "afr/model/walk.h"
#include "afr/searches/searches.h"

namespace {

/// What stands around the floor, and where it falls off into the features that cut it.
struct Border {
  FaceList walls, open;
};

Border BorderOf(const AFR_FACE* floor) {
  Border border;
  for (AFR_COEDGE* coedge : RingThroughFillets(floor->loop())) {
    AFR_FACE* beyond = coedge->get_nonfillet_neighbour();
    if (!beyond) return {};
    (coedge->get_fillet_edge_type() == AFR_EDGE_CONVEX ? border.open : border.walls).add(beyond);
  }
  return border;
}

/// How far the face lies over the floor when it looks the same way; 0 for others and those below.
double HeightOver(const AFR_FACE* floor, const AFR_FACE* face) {
  const MOD_FACE plane = floor->get_part_face(), other = face->get_part_face();
  const FRUnitVector normal = plane.planar_normal();
  if (!IsPlane(face) || !(other.planar_normal() == normal)) return 0;
  return std::max(0.0, (other.get_point_on_face() - plane.get_point_on_face()) % normal);
}

/// The faces in which the wall breaks off over the floor.
FaceList EndsOf(const AFR_FACE* wall, const AFR_FACE* floor) {
  return FacesBeyondFillets(wall).take_if([=](const AFR_FACE* face) {
    return HeightOver(floor, face) > FR_RESABS && get_nonfillet_edge_type_between(wall, face) == AFR_EDGE_CONVEX;
  });
}

/// The lowest of the faces that all walls lead to, with those at its height.
FaceList CommonEnds(const FaceList& walls, const AFR_FACE* floor) {
  FaceList ends;
  for (const AFR_FACE* wall : walls) ends.add(EndsOf(wall, floor));
  double height = 0;
  for (const AFR_FACE* end : ends)
    if (height == 0 || HeightOver(floor, end) < height) height = HeightOver(floor, end);
  ends = ends.take_if([&](const AFR_FACE* end) { return HeightOver(floor, end) < height + FR_RESABS; });
  for (const AFR_FACE* wall : walls)
    if (EndsOf(wall, floor).take_if([&](const AFR_FACE* end) { return ends.has(end); }).empty()) return {};
  return ends;
}

}  // namespace

/// The volume over what is left of the floor. Once it is filled, the features around have all of their
/// walls again. A wall could pass for such a floor as well, but then some of the faces around it don't
/// lead to its end.
Candidate search_cut_floor(AFR_FACE* floor) {
  if (!floor || !IsPlane(floor) || floor->get_dts3() != 0) return nullptr;
  const auto [walls, open] = BorderOf(floor);
  if (walls.empty() || open.empty()) return nullptr;
  for (const AFR_FACE* face : open)
    if (walls.has(face)) return nullptr;
  const FaceList ends = CommonEnds(walls, floor);
  if (ends.empty()) return nullptr;
  const FEA_TYPE type = open.size() == 1 ? FEA_VIRTUAL_SLOT : FEA_VIRTUAL_CORNER_SLOT;
  Candidate candidate = std::make_unique<FEATURE_CANDIDATE>(
      FEATURE_CANDIDATE{{floor}, ends, walls, open, {type, FEA_BLIND, FEA_DEPRESSION}});
  candidate->must_balance = true;
  double draft = 0.0;
  return compute_sweep_info(*candidate, draft) ? std::move(candidate) : nullptr;
}
