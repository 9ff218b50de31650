/*
 * Starts from a floor and tries to build a blind feature, hollow or raised, around it. The
 * neighbours along the floor's border become sides or open sides, and the end faces are then
 * searched for beyond them. The edge between the floor and its first side decides the volume type
 * and with it which tests and ends apply. Fillets are collected last, and a candidate is returned
 * only if the contour closes.
 */
#include "afr/adjacency.h"
#include "afr/model/walk.h"
#include "afr/searches/end_face_search.h"
#include "afr/searches/searches.h"
#include "afr/searches/shared_tests.h"
#include "topology/body_volume.h"

namespace {

/// False when the border is open, has something cut into a wall, or, round a convex floor, comes
/// back to an open side.
bool collect_blind_hole_walls(const AFR_FACE* floor, bool isConvex, FaceList& sides, FaceList& openSides) {
  const std::vector<AFR_COEDGE*> border = RingThroughFillets(floor->loop());
  for (const AFR_COEDGE* coedge : border) {
    AFR_FACE* face = coedge->get_nonfillet_neighbour();
    if (!face || face->get_dts3() > 0) return false;
    // A face counts as open if its dts6 is at least 1 or it isn't simple.
    const bool isOpen = face->get_dts6() >= 1 || !IsSimple(face);
    if (isOpen && isConvex)
      for (const AFR_COEDGE* other : border)
        if (other != coedge && other->get_nonfillet_neighbour() == face) return false;
    (isOpen ? openSides : sides).add(face);
  }
  return !border.empty();
}

/// All walls that reach an end have to meet it in a convex edge.
bool side_faces_meet_end_faces(const FaceList& ends, const FaceList& sides) {
  for (const AFR_FACE* end : ends)
    for (const AFR_FACE* side : sides) {
      // Walls with a nonzero dts6, with two rims or without contact to this end have no say.
      if (side->get_dts6() != 0 || HasTwoRims(side) || !is_nonfillet_adjacent_face(side, end)) continue;
      if (get_nonfillet_edge_type_between(side, end) != AFR_EDGE_CONVEX) return false;
    }
  return true;
}

bool open_sides_apart(const FaceList& openSides) {
  for (int i = 0; i < openSides.size(); ++i)
    for (int j = i + 1; j < openSides.size(); ++j)
      if (openSides[i]->get_dts6() == 0 && openSides[j]->get_dts6() == 0 &&
          is_adjacent_face(openSides[i], openSides[j]))
        return false;
  return true;
}

bool MeetsOneOf(const AFR_FACE* face, const FaceList& others) {
  for (const AFR_FACE* other : others)
    if (is_nonfillet_adjacent_face(face, other)) return true;
  return false;
}

/// Walls that don't reach the far end are sides where the feature is open.
void OpenShortWalls(FaceList& sides, FaceList& openSides, const FaceList& ends) {
  // take_if removes the short walls from `sides` and returns them, so each wall ends up in one
  // list only.
  for (AFR_FACE* side : sides.take_if([&](const AFR_FACE* face) { return !MeetsOneOf(face, ends); })) {
    side->set_face_type(AFR_FACE_WALL_TO_OPEN_SIDE);
    openSides.add(side);
  }
}

/// A plane next to the floor that is larger than it.
AFR_FACE* FindLargerPlane(const AFR_FACE* floor) {
  constexpr double kAccuracy = 0.01;
  AFR_FACE* largest = nullptr;
  double area = 0.0;
  for (AFR_FACE* face : FacesAround(floor)) {
    // Faces that aren't planes count as area 0 and so can't win.
    const double own = IsPlane(face) ? face->get_part_face().area(kAccuracy) : 0.0;
    if (!IsLarger(own, area)) continue;
    area = own;
    largest = face;
  }
  // With a floor of 20 and planes of 15 and 60 beside it, the one of 60 is returned. If the
  // largest were 15, the result would be null.
  return IsLarger(area, floor->get_part_face().area(kAccuracy)) ? largest : nullptr;
}

/// The fillets between the floor and its walls belong to the walls, whether or not they reach the end.
void KeepFilletsOfFloor(AFR_FACE* floor, FaceList& sides, FaceList& openSides, const FaceList& ends) {
  if (!afr_controls::m_bFilletedFeature) return;
  FaceList atFloor;
  for (AFR_FACE* side : sides) {
    const AFR_FILLET_DATA* fillet = side->isFilletFace() ? side->get_fillet_data() : nullptr;
    if (!fillet || !fillet->other_side(floor)) continue;
    atFloor.add(side);
    atFloor.add(fillet->faces(AFR_FILLET_DATA::cross));
  }
  // Taken out before OpenShortWalls runs and put back after it; otherwise a fillet at the floor
  // that doesn't reach an end would become an open side.
  const FaceList kept = sides.take_if([&](const AFR_FACE* side) { return atFloor.has(side); });
  OpenShortWalls(sides, openSides, ends);
  sides.add(kept);
}

bool AreProtrusionsAllowed() {
  return afr_controls::m_bVBHPOverhangFeatureTypePreference && IsAllowed(FEA_PROTRUSION);
}

}  // namespace

Candidate search_blind_hole_feature(AFR_FACE* floor, bool mayMove, bool* tryAgain) {
  if (!floor || !IsMouthAllowed(floor->loop())) return nullptr;
  AFR_COEDGE* first = floor->loop() ? floor->loop()->first_nonfillet_coedge() : nullptr;
  if (!first) return nullptr;
  const bool isConvex = first->get_fillet_edge_type() == AFR_EDGE_CONVEX && floor->get_dts6() >= 1;
  FaceList sides, openSides;
  if (!collect_blind_hole_walls(floor, isConvex, sides, openSides)) return nullptr;

  const ANGLE_TYPE atFloor = get_nonfillet_edge_type_between(floor, sides[0]);
  FaceList around = sides;
  around.push(openSides);
  const EndFaces found = find_blind_hole_end_faces(floor, around, atFloor == AFR_EDGE_CONVEX);
  FaceList ends = found.nearest;
  if (ends.empty() || atFloor == AFR_ANGLE_UNKNOWN) return nullptr;
  FaceList allEnds = ends;
  // Overhanging ends count here for both volume types, so a wall that reaches only one of them
  // isn't short.
  allEnds.push(found.overhanging);
  OpenShortWalls(sides, openSides, allEnds);
  if (isConvex && !open_sides_apart(openSides)) return nullptr;

  // A convex edge at the floor means that the material stands up from it; any other known edge
  // makes a depression.
  const VOLUME_TYPE volume = atFloor == AFR_EDGE_CONVEX ? FEA_PROTRUSION : FEA_DEPRESSION;
  if (volume == FEA_DEPRESSION) {
    // A depression keeps only the nearest ends, and its sides are tested against those alone.
    if (!side_faces_meet_end_faces(ends, sides) || !IsAllowed(volume)) return nullptr;
  } else {
    if (!AreProtrusionsAllowed()) return nullptr;
    for (AFR_FACE* end : found.overhanging) {
      if (end->get_dts3() != 0) return nullptr;
      end->set_face_type(AFR_FACE_CREATED_END);
    }
    // A protrusion takes the overhanging ends as well, once each has passed the dts3 test and been
    // marked.
    ends = allEnds;
    if (AFR_FACE* larger = mayMove ? FindLargerPlane(floor) : nullptr) {
      if (tryAgain) *tryAgain = true;
      // The search moves to the larger plane once at most: mayMove is false there, so two planes
      // can't send it back and forth. `tryAgain` is set even if that search finds nothing.
      return search_blind_hole_feature(larger, false, nullptr);
    }
  }

  collect_fillet_faces(floor, sides, ends, openSides);
  if (!check_closed_contour(floor, sides, openSides, ends)) return nullptr;
  KeepFilletsOfFloor(floor, sides, openSides, ends);
  // The last value is true when fewer ends were kept than lie across the walls, for example one of
  // two.
  return std::make_unique<FEATURE_CANDIDATE>(FEATURE_CANDIDATE{
      {floor}, ends, sides, openSides, {FEA_VIRTUAL_HOLE, FEA_BLIND, volume}, allEnds.size() < found.numAcrossWalls});
}
