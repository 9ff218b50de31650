#include <algorithm>

#include "afr/adjacency.h"
#include "afr/features/confirmation.h"
#include "afr/model/walk.h"
#include "afr/searches/searches.h"
#include "modeler/faces/faces_near.h"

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

/// Whether a face of the part lies between the floor and its end. Walls go on past what stands on them, so that their
/// far side may seem to be the end.
bool IsBuiltOver(const AFR_FACE* floor, const AFR_FACE* end) {
  constexpr double kApart = 0.01;  // of the height, from either
  const MOD_FACE plane = floor->get_part_face();
  const FRVector up = plane.planar_normal() * HeightOver(floor, end);
  const FRPosition root = plane.get_point_on_face(), low = root + up * kApart, high = root + up * (1 - kApart);
  const MOD_CURVE way = mil_modeler->CreateLineSegment(low, high, 1);
  MODENT_LIST near;
  FacesNear(plane.body(), FRBox(low, high), near);
  return std::any_of(near.begin(), near.end(), [&](const MOD_FACE& face) {
    int count = 0;
    FRPosition* points = nullptr;
    MilIntersectors::IntersectSurfaceWithCurve(face.geometry(), way, count, points);
    const std::unique_ptr<FRPosition[]> owner(points);
    return std::any_of(points, points + count, [&](const FRPosition& p) { return face.isOnFace(p, 1) != 0; });
  });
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
  if (ends.empty() || IsBuiltOver(floor, ends[0])) return nullptr;
  const FEA_TYPE type = open.size() == 1 ? FEA_VIRTUAL_SLOT : FEA_VIRTUAL_CORNER_SLOT;
  Candidate candidate = std::make_unique<FEATURE_CANDIDATE>(
      FEATURE_CANDIDATE{{floor}, ends, walls, open, {type, FEA_BLIND, FEA_DEPRESSION}});
  candidate->mustBalance = true;
  double draft = 0.0;
  return compute_sweep_info(*candidate, draft) ? std::move(candidate) : nullptr;
}
