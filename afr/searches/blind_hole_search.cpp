#include "afr/adjacency.h"
#include "afr/model/walk.h"
#include "afr/searches/end_face_search.h"
#include "afr/searches/searches.h"
#include "afr/searches/shared_tests.h"

namespace {

/// False when the border is open, has something cut into a wall, or, round a convex floor, comes
/// back to an open side.
bool collect_blind_hole_walls(const AFR_FACE* floor, bool is_convex, FaceList& sides, FaceList& open_sides) {
  const std::vector<AFR_COEDGE*> border = RingThroughFillets(floor->loop());
  for (const AFR_COEDGE* coedge : border) {
    AFR_FACE* face = coedge->get_nonfillet_neighbour();
    if (!face || face->get_dts3() > 0) return false;
    const bool is_open = face->get_dts6() >= 1 || !IsSimple(face);
    if (is_open && is_convex)
      for (const AFR_COEDGE* other : border)
        if (other != coedge && other->get_nonfillet_neighbour() == face) return false;
    (is_open ? open_sides : sides).add(face);
  }
  return !border.empty();
}

/// All walls that reach an end have to meet it in a convex edge.
bool side_faces_meet_end_faces(const FaceList& ends, const FaceList& sides) {
  for (const AFR_FACE* end : ends)
    for (const AFR_FACE* side : sides) {
      if (side->get_dts6() != 0 || HasTwoRims(side) || !is_nonfillet_adjacent_face(side, end)) continue;
      if (get_nonfillet_edge_type_between(side, end) != AFR_EDGE_CONVEX) return false;
    }
  return true;
}

bool open_sides_apart(const FaceList& open_sides) {
  for (int i = 0; i < open_sides.size(); ++i)
    for (int j = i + 1; j < open_sides.size(); ++j)
      if (open_sides[i]->get_dts6() == 0 && open_sides[j]->get_dts6() == 0 &&
          is_adjacent_face(open_sides[i], open_sides[j]))
        return false;
  return true;
}

bool MeetsOneOf(const AFR_FACE* face, const FaceList& others) {
  for (const AFR_FACE* other : others)
    if (is_nonfillet_adjacent_face(face, other)) return true;
  return false;
}

/// Walls that don't reach the far end are sides where the feature is open.
void OpenShortWalls(FaceList& sides, FaceList& open_sides, const FaceList& ends) {
  for (AFR_FACE* side : sides.take_if([&](const AFR_FACE* face) { return !MeetsOneOf(face, ends); })) {
    side->set_face_type(AFR_FACE_WALL_TO_OPEN_SIDE);
    open_sides.add(side);
  }
}

/// A plane next to the floor that is larger than it.
AFR_FACE* FindLargerPlane(const AFR_FACE* floor) {
  constexpr double kAccuracy = 0.01;
  AFR_FACE* largest = nullptr;
  double area = 0.0;
  for (AFR_FACE* face : FacesAround(floor)) {
    const double own = IsPlane(face) ? face->get_part_face().area(kAccuracy) : 0.0;
    if (own <= area + FR_RESABS) continue;
    area = own;
    largest = face;
  }
  return area - FR_RESABS > floor->get_part_face().area(kAccuracy) ? largest : nullptr;
}

/// The fillets between the floor and its walls belong to the walls, whether or not they reach the end.
void KeepFilletsOfFloor(AFR_FACE* floor, FaceList& sides, FaceList& open_sides, const FaceList& ends) {
  if (!afr_controls::m_bFilletedFeature) return;
  FaceList at_floor;
  for (AFR_FACE* side : sides) {
    const AFR_FILLET_DATA* fillet = side->isFilletFace() ? side->get_fillet_data() : nullptr;
    if (!fillet || !fillet->other_side(floor)) continue;
    at_floor.add(side);
    at_floor.add(fillet->faces(AFR_FILLET_DATA::cross));
  }
  const FaceList kept = sides.take_if([&](const AFR_FACE* side) { return at_floor.has(side); });
  OpenShortWalls(sides, open_sides, ends);
  sides.add(kept);
}

bool AreProtrusionsAllowed() {
  return afr_controls::m_bVBHPOverhangFeatureTypePreference && IsAllowed(FEA_PROTRUSION);
}

}  // namespace

Candidate search_blind_hole_feature(AFR_FACE* floor, bool may_move, bool* try_again) {
  if (!floor || !IsMouthAllowed(floor->loop())) return nullptr;
  AFR_COEDGE* first = floor->loop() ? floor->loop()->first_nonfillet_coedge() : nullptr;
  if (!first) return nullptr;
  const bool is_convex = first->get_fillet_edge_type() == AFR_EDGE_CONVEX && floor->get_dts6() >= 1;
  FaceList sides, open_sides;
  if (!collect_blind_hole_walls(floor, is_convex, sides, open_sides)) return nullptr;

  const ANGLE_TYPE at_floor = get_nonfillet_edge_type_between(floor, sides[0]);
  FaceList around = sides;
  around.push(open_sides);
  const EndFaces found = find_blind_hole_end_faces(floor, around, at_floor == AFR_EDGE_CONVEX);
  FaceList ends = found.nearest;
  if (ends.empty() || at_floor == AFR_ANGLE_UNKNOWN) return nullptr;
  FaceList all_ends = ends;
  all_ends.push(found.overhanging);
  OpenShortWalls(sides, open_sides, all_ends);
  if (is_convex && !open_sides_apart(open_sides)) return nullptr;

  const VOLUME_TYPE volume = at_floor == AFR_EDGE_CONVEX ? FEA_PROTRUSION : FEA_DEPRESSION;
  if (volume == FEA_DEPRESSION) {
    if (!side_faces_meet_end_faces(ends, sides) || !IsAllowed(volume)) return nullptr;
  } else {
    if (!AreProtrusionsAllowed()) return nullptr;
    for (AFR_FACE* end : found.overhanging) {
      if (end->get_dts3() != 0) return nullptr;
      end->set_face_type(AFR_FACE_CREATED_END);
    }
    ends = all_ends;
    if (AFR_FACE* larger = may_move ? FindLargerPlane(floor) : nullptr) {
      if (try_again) *try_again = true;
      return search_blind_hole_feature(larger, false, nullptr);
    }
  }

  collect_fillet_faces(floor, sides, ends, open_sides);
  if (!check_closed_contour(floor, sides, open_sides, ends)) return nullptr;
  KeepFilletsOfFloor(floor, sides, open_sides, ends);
  return std::make_unique<FEATURE_CANDIDATE>(FEATURE_CANDIDATE{{floor},
                                                               ends,
                                                               sides,
                                                               open_sides,
                                                               {FEA_VIRTUAL_HOLE, FEA_BLIND, volume},
                                                               all_ends.size() < found.num_across_walls});
}
