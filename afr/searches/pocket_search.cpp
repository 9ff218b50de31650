#include <cmath>
#include <optional>

#include "afr/adjacency.h"
#include "afr/searches/base_face.h"
#include "afr/searches/searches.h"
#include "afr/searches/shared_tests.h"

namespace {

/// A wall touches the one before it and the one after it.
bool FormRing(const FaceList& walls) {
  for (const AFR_FACE* wall : walls)
    if (FacesAround(wall).take_if([&](const AFR_FACE* face) { return walls.has(face); }).size() > 2) return false;
  return true;
}

/// Whether the ends that look the floor's way are all equally far from it.
bool LieAtOneHeight(const AFR_FACE* floor, const FaceList& ends) {
  if (!IsPlane(floor)) return true;
  const FRUnitVector normal = floor->get_part_face().planar_normal();
  std::optional<double> height;
  for (const AFR_FACE* end : ends) {
    if (!IsPlane(end) || !(end->get_part_face().planar_normal() == normal)) continue;
    const double distance = floor->distance_from_parallel_planar_face(end);
    if (height && std::abs(distance - *height) >= FR_RESABS) return false;
    if (!height) height = distance;
  }
  return true;
}

/// Whether the walls lead to the single face in which the feature opens.
bool HasOpening(const FaceList& walls, const FaceList& ends) {
  return ends.size() > 1 || get_adjacency_coedge(ends[0], walls[0]) != nullptr;
}

/// The faces beyond the walls are no end yet: each wall has one of its own, or goes on smoothly, as the round edge of a
/// floor does.
bool GoOnAsWalls(const FaceList& ends, const FaceList& walls) {
  constexpr int kManyWalls = 4;
  if (ends.size() < 2) return false;
  return (ends.size() == walls.size() && walls.size() >= kManyWalls) ||
         get_edge_kind_to_faces(ends[0], walls) == AFR_EDGE_NOT_CONVEX;
}

/// Whether a face looks out of the feature's opening, as its floor does.
bool LooksOut(const AFR_FACE* face, const AFR_FACE* opening) {
  return IsPlane(face) && face->get_part_face().planar_normal() == opening->get_part_face().planar_normal();
}

/// Where all goes on smoothly, the climb may begin at any face. A round or a wall is no floor beside a true one.
bool IsBesideFloor(const AFR_FACE* face, const FaceList& climbed, const AFR_FACE* opening) {
  return IsPlane(opening) && !LooksOut(face, opening) &&
         !FaceList(climbed).take_if([=](const AFR_FACE* other) { return LooksOut(other, opening); }).empty();
}

/// The floor and what else the feature could stand on.
FaceList PossibleBases(AFR_FACE* floor, const FaceList& walls, const FaceList& ends) {
  FaceList faces{floor};
  faces.push(walls);
  const FRUnitVector normal = floor->get_part_face().planar_normal();
  for (AFR_FACE* end : ends)
    if (IsPlane(end) && parallel(end->get_part_face().planar_normal(), normal)) faces.push(end);
  return faces;
}

}  // namespace

Candidate search_pocket_feature(AFR_FACE* floor) {
  if (!floor || !IsMouthAllowed(floor->loop())) return nullptr;
  FaceList walls = get_simple_neighbour_faces(floor);
  if (walls.empty() || !FormRing(walls)) return nullptr;
  FaceList ends = collect_end_faces(walls, floor);
  const bool isClimbed = GoOnAsWalls(ends, walls);
  if (isClimbed && !extend_multi_chain_side_faces(walls, ends)) return nullptr;
  if (isClimbed && (!FaceList(walls).take_if(HasTwoRims).empty() || IsBesideFloor(floor, walls, ends[0])))
    return nullptr;
  if (!check_end_faces(ends, walls) || !LieAtOneHeight(floor, ends)) return nullptr;

  const ANGLE_TYPE atFloor = get_nonfillet_edge_type_between(floor, walls[0]);
  FEATURE_TYPE_INFO info{FEA_HOLE, FEA_BLIND, FEA_DEPRESSION};
  if (floor->are_DTS_values_identical(ends[0])) {
    info.subType = FEA_DOUBLE_BLIND;
    if (!IsAllowed(info.subType) || atFloor == AFR_EDGE_CONVEX) return nullptr;
  } else {
    if (!IsAllowed(info.subType) || (!isClimbed && !HasOpening(walls, ends))) return nullptr;
    // A pocket's walls end at a convex rim, a boss stands in a concave one.
    const ANGLE_TYPE atEnd = get_edge_kind_to_faces(ends[0], walls);
    if (atFloor == AFR_ANGLE_UNKNOWN || atEnd == AFR_ANGLE_UNKNOWN || atEnd == atFloor) return nullptr;
    info.volume = atFloor == AFR_EDGE_CONVEX ? FEA_PROTRUSION : FEA_DEPRESSION;
  }
  if (!IsAllowed(info.volume)) return nullptr;

  FaceList openSides;
  collect_fillet_faces(floor, walls, ends, openSides);
  if (!check_closed_contour(floor, walls, openSides, ends)) return nullptr;

  AFR_FACE* better = choose_base_face(floor, PossibleBases(floor, walls, ends));
  if (better && better != floor && better->get_clue_type() == AFR_CLUE_SLOT)
    if (Candidate slot = search_slot_feature(better)) return slot;
  return std::make_unique<FEATURE_CANDIDATE>(FEATURE_CANDIDATE{{floor}, ends, walls, openSides, info});
}
