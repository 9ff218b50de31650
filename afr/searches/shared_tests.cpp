/*
 * Gathers the lists from which a search builds a candidate (walls, ends, open sides) and judges
 * them. No function keeps state between calls; they read the afr_controls switches, and some
 * change the lists handed in, so order counts. Ends are found from walls, climbing starts from
 * ends, and check_closed_contour has to follow collect_fillet_faces, because it accepts only faces
 * that are already in one of the lists.
 */
#include "afr/searches/shared_tests.h"

#include "afr/adjacency.h"
#include "afr/model/walk.h"

// With the preference off everything passes, and so does a through feature at any time. Whatever
// is neither through nor blind is judged by the double-blind switch.
bool IsAllowed(FEA_SUB_TYPE subType) {
  if (!afr_controls::m_bFeatureSubTypePreference || subType == FEA_THROUGH) return true;
  return (subType == FEA_BLIND ? afr_controls::m_bBlindType : afr_controls::m_bDoubleBlindType) == 1;
}

bool IsAllowed(VOLUME_TYPE volume) {
  if (!afr_controls::m_bFeatureVolumeTypePreference) return true;
  return (volume == FEA_DEPRESSION ? afr_controls::m_bDepressionType : afr_controls::m_bProtrusionType) == 1;
}

bool IsMouthAllowed(const AFR_LOOP* mouth) {
  const bool isChosenByType =
      afr_controls::m_bFeatureTypePreference == 1 && afr_controls::m_bHoleFeatureTypePreference == 1;
  // If either of the two preferences isn't 1, a mouth closed by one face is refused and any other
  // passes. With both at 1, each kind follows its own switch.
  if (is_loop_closed_by_single_face(mouth)) return isChosenByType && afr_controls::m_bHoleRoundFeatureType == 1;
  return !isChosenByType || afr_controls::m_bHolePocketFeatureType == 1;
}

FaceList get_simple_neighbour_faces(const AFR_FACE* face) {
  // The empty list is the refusal: collect_end_faces then finds no ends either.
  if (!face || face->get_face_type() != AFR_FACE_CLUE) return {};
  return FacesBeyondFillets(face).take_if(IsSimple);
}

FaceList get_open_neighbour_faces(const AFR_FACE* face) {
  if (!face || face->get_face_type() != AFR_FACE_CLUE) return {};
  // On a corner depression even simple faces count as open, so a face can be both here and among
  // the walls.
  const bool all = face->get_clue_type() == AFR_CLUE_CORNER_DEPRESSION;
  return FacesBeyondFillets(face).take_if([=](const AFR_FACE* around) { return all || !IsSimple(around); });
}

FaceList collect_end_faces(const FaceList& sides, const AFR_FACE* base) {
  if (sides.empty() || !base || !base->loop()) return {};
  // A base with several loops is used at the loop that the first wall touches; that wall speaks
  // for all the others.
  const AFR_LOOP* rim = base->loop()->next() ? base->adjacency_loop(sides[0]) : base->loop();
  FaceList beyondFillets;
  if (afr_controls::m_bFilletedFeature) beyondFillets = FacesBeyondFillets(base);
  FaceList ends;
  for (const AFR_FACE* side : sides) {
    for (AFR_FACE* beyond : FacesBeyondFillets(side)) {
      if (beyond == base || sides.has(beyond)) continue;
      const AFR_COEDGE* common = base->coedge_towards(beyond);
      // A face beside the base along the rim is a neighbour, not an end. Without a common edge it
      // may still lie there across a fillet, which is looked up only if fillets are switched on. A
      // face met in another loop of the base stays an end.
      const bool liesAlongRim = common ? common->get_afrloop() == rim : beyondFillets.has(beyond);
      if (!liesAlongRim) ends.add(beyond);
    }
  }
  return ends;
}

namespace {

/// Whether the faces are pieces of one surface or hang together: each has to find a partner
/// among those after it, unless an earlier one found it.
bool FormOneEnd(const FaceList& ends) {
  if (ends.size() < 2) return true;
  std::vector<bool> hasPartner(ends.size());
  for (int i = 0; i < ends.size(); ++i) {
    for (int j = i + 1; j < ends.size(); ++j) {
      if (!is_nonfillet_adjacent_face(ends[i], ends[j]) &&
          !ends[i]->get_part_face().geometry_is_same(ends[j]->get_part_face()))
        continue;
      hasPartner[i] = hasPartner[j] = true;
      break;
    }
    // The last end has none after it, so it passes only if an earlier one marked it. With A beside
    // B and B beside C, A marks B, B marks C, and C passes by that mark.
    if (!hasPartner[i]) return false;
  }
  return true;
}

}  // namespace

bool check_end_faces(const FaceList& ends, const FaceList& sides) {
  if (ends.empty() || !FormOneEnd(ends)) return false;
  // The edges are asked from the walls: an end may have thousands that concern other features.
  ANGLE_TYPE kind = AFR_ANGLE_UNKNOWN;
  // A flag is needed because the first edge may itself be of unknown kind; a known kind after it
  // then counts as a difference.
  bool isFirst = true;
  for (const AFR_FACE* side : sides) {
    for (const AFR_LOOP* loop = side->loop(); loop; loop = loop->next()) {
      for (AFR_COEDGE* coedge : RingThroughFillets(loop)) {
        if (!ends.has(coedge->get_nonfillet_neighbour())) continue;
        if (!isFirst && coedge->get_fillet_edge_type() != kind) return false;
        kind = coedge->get_fillet_edge_type();
        isFirst = false;
      }
    }
  }
  return true;
}

bool extend_multi_chain_side_faces(FaceList& sides, FaceList& ends) {
  constexpr int kMostWalls = 100;
  if (!afr_controls::m_bMultiChainCsfCheck) return false;
  // This list is also the queue: faces found on the way are appended and later asked for their own
  // neighbours. At 100 faces the climb stops, and the tests below judge by what was reached.
  FaceList climbed = ends;
  AFR_FACE* enclosing = nullptr;
  for (int i = 0; i < climbed.size() && climbed.size() < kMostWalls; ++i) {
    for (AFR_FACE* beyond : FacesAround(climbed[i])) {
      if (sides.has(beyond) || climbed.has(beyond)) continue;
      if (IsSimple(beyond)) {
        climbed.push(beyond);
      } else if (enclosing && enclosing != beyond) {
        // A second face that isn't simple means that no single face encloses the walls.
        return false;
      } else {
        enclosing = beyond;
      }
    }
  }
  const AFR_COEDGE* mouth = nullptr;
  for (int i = 0; enclosing && !mouth && i < climbed.size(); ++i) mouth = enclosing->coedge_towards(climbed[i]);
  // The enclosing face must meet the climbed faces in an inner loop; at its outer border it would
  // only lie beside them. Up to here neither list was touched, so after false the caller still has
  // its own walls and ends.
  if (!mouth || mouth->get_afrloop()->is_external()) return false;
  sides.push(climbed);
  ends = {enclosing};
  return true;
}

void collect_fillet_faces(const AFR_FACE* base, FaceList& sides, const FaceList& ends, FaceList& openSides) {
  if (!afr_controls::m_bFilletedFeature) return;
  FaceList between;
  const auto addBetween = [&](const AFR_FACE* a, const AFR_FACE* b) {
    for (AFR_FACE* fillet : get_fillets_between(a, b)) between.add(fillet);
  };
  // Fillets at open sides are gathered apart first, so that the loops see only the original open
  // sides and the walls don't claim these fillets below. With no open sides, every fillet that
  // qualifies goes to the walls.
  for (const AFR_FACE* end : ends)
    for (const AFR_FACE* openSide : openSides) addBetween(openSide, end);
  for (int i = 0; i < openSides.size(); ++i)
    for (int j = i + 1; j < openSides.size(); ++j) addBetween(openSides[i], openSides[j]);

  FaceList around = FacesAround(base, Around::borderAndCorners);
  for (const AFR_FACE* side : sides) around.add(FacesAround(side, Around::borderAndCorners));
  sides.add(around.take_if(
      [&](const AFR_FACE* face) { return face->isFilletFace() && face->get_dts6() == 0 && !between.has(face); }));
  openSides.add(between);
}

bool check_closed_contour(const AFR_FACE* base, const FaceList& sides, const FaceList& openSides,
                          const FaceList& ends) {
  if (afr_controls::m_bClosedContourCheck != 1) return true;
  FaceList around = FacesAround(base);
  around.add(FacesBeyondFillets(base));
  for (AFR_FACE* face : FacesAround(base, Around::borderAndCorners)) {
    // A fillet that touches the base just at a corner isn't among its neighbours yet, so it is
    // added with the faces across it, and these have to be accounted for too.
    if (around.has(face) || !face->isFilletFace()) continue;
    FaceList beside;
    face->get_cross_afr_faces(beside);
    around.add(face);
    around.add(beside);
  }
  for (const AFR_FACE* face : around)
    if (face != base && !sides.has(face) && !openSides.has(face) && !ends.has(face)) return false;
  return true;
}

AFR_FACE* find_better_base_face(const AFR_FACE* face, const FaceList& sides) {
  AFR_FACE* best = nullptr;
  for (AFR_FACE* side : sides) {
    if (!IsPlane(side) || side->get_clue_type() != face->get_clue_type()) continue;
    const AFR_FACE* former = best ? best : face;
    // Each wall has to beat the best so far, and a tie keeps the earlier one. If the face has dts1
    // 4 and dts4 2, a wall with 4 and 1 wins, and a later one with 5 and 1 doesn't replace it.
    if (side->get_dts1() >= former->get_dts1() && side->get_dts4() < former->get_dts4()) best = side;
  }
  return best;
}

ANGLE_TYPE get_edge_kind_to_faces(const AFR_FACE* face, const FaceList& faces, bool all) {
  ANGLE_TYPE kind = AFR_ANGLE_UNKNOWN;
  bool isFirst = true;
  for (const AFR_FACE* other : faces) {
    AFR_COEDGE* common = get_adjacency_coedge(face, other);
    if (!common) continue;
    if (!isFirst && common->get_fillet_edge_type() != kind) return AFR_ANGLE_UNKNOWN;
    kind = common->get_fillet_edge_type();
    // Faces that don't meet this one are passed over, so the answer may come from a later entry
    // than the first.
    if (!all) return kind;
    isFirst = false;
  }
  return kind;
}
