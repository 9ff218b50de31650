/*
 * Makes a feature out of a candidate whose faces distribute_candidate_faces has sorted. The faces
 * are copied with their types first; then marks on the entries tell how a face enters the solid:
 * whole or going on, reversed, or doubled by another. The modes twoEnds and openSides need marks
 * for walls and ends, and openSides for the open sides too. A face that should be marked but has
 * no entry in the expected list ends the attempt, and the half-made feature is dropped.
 */
#include "afr/adjacency.h"
#include "afr/features/confirmation.h"

namespace {

// The values are the modes of ATOMIC_FORM_FEATURE::lookup, so they can't be changed here alone.
enum Among { created = 1, shared = 2 };

FEA_FACE* EntryOf(const ATOMIC_FORM_FEATURE& feature, const AFR_FACE* face, Among list) {
  return face ? feature.lookup(face->get_part_face(), list) : nullptr;
}

bool MarkAsGoingOn(const ATOMIC_FORM_FEATURE& feature, const AFR_FACE* wall) {
  FEA_FACE* entry = EntryOf(feature, wall, created);
  if (!entry) return false;
  entry->set_goes_on(1);
  entry->set_is_whole(0);
  return true;
}

std::unique_ptr<ATOMIC_FORM_FEATURE> make_basic_feature(const FEATURE_CANDIDATE& c) {
  auto feature = std::make_unique<ATOMIC_FORM_FEATURE>(afr_glob_ptr->afr_get_fea_id());
  feature->set_type(c.info.type);
  feature->set_subtype(c.info.subType);
  feature->set_volumetype(c.info.volume);
  double angle = 0.0;
  const bool isSwept = compute_sweep_info(c, angle);
  feature->set_sweep_info(isSwept, angle);
  for (const AFR_FACE* face : c.shared) {
    feature->add_to_shf_list(face->get_part_face(), face->get_face_type());
    if (face->isFilletFace()) feature->add_to_fillet_list(face->get_part_face(), face->get_face_type());
  }
  for (const AFR_FACE* face : c.created) {
    feature->add_to_crf_list(face->get_part_face(), face->get_face_type());
    if (face->isFilletFace()) feature->add_to_fillet_list(face->get_part_face(), face->get_face_type());
  }
  // Needs both lists filled, and has to come before the walls are marked, because it resets the
  // marks of created faces.
  feature->init_solid_creation_info();
  for (const AFR_FACE* wall : c.side)
    if (wall->get_dts3() > 0 && !MarkAsGoingOn(*feature, wall)) return nullptr;
  return feature;
}

/// One face closes the end, the others there only double it.
bool MarkEnd(const ATOMIC_FORM_FEATURE& feature, const FEATURE_CANDIDATE& c, const FaceList& ends,
             const AFR_FACE* chosen) {
  if (!chosen) return true;
  for (const AFR_FACE* end : ends) {
    // A created end is no shared entry, so the lookup below would fail for it.
    if (end == chosen || end->get_face_type() == AFR_FACE_CREATED_END) continue;
    FEA_FACE* entry = EntryOf(feature, end, shared);
    if (!entry) return false;
    entry->set_is_doubled();
  }
  // Works on a copy, as take_if takes the faces out of the list it is called on.
  const FaceList wholeWalls = FaceList(c.side).take_if([](const AFR_FACE* wall) { return wall->get_dts6() == 0; });
  AFR_COEDGE* towards = get_coedge_towards_list(wholeWalls, chosen);
  FEA_FACE* entry = EntryOf(feature, chosen, shared);
  if (!entry) return false;
  // Replaces what init_solid_creation_info set from the first created neighbour. Without an edge
  // towards the end from these walls, it isn't reversed.
  entry->set_is_reversed(towards && towards->get_edge_type() == AFR_EDGE_NOT_CONVEX);
  return true;
}

bool MarkWallsAndEnds(const ATOMIC_FORM_FEATURE& feature, const FEATURE_CANDIDATE& c) {
  for (const AFR_FACE* wall : c.side) {
    // An end that wasn't chosen sets no condition. A wall with five edges goes on even if it
    // touches both ends.
    const bool joinsEnds = wall->is_face_four_edged() && (!c.firstEnd || is_adjacent_face(wall, c.firstEnd)) &&
                           (!c.secondEnd || is_adjacent_face(wall, c.secondEnd));
    if (!joinsEnds && !MarkAsGoingOn(feature, wall)) return false;
  }
  return MarkEnd(feature, c, c.base, c.firstEnd) && MarkEnd(feature, c, c.end, c.secondEnd);
}

bool MarkOpenSides(const ATOMIC_FORM_FEATURE& feature, const FEATURE_CANDIDATE& c) {
  if (c.openSide.size() < 2) return true;
  // The second open side needs an entry whatever the type is, though only a slot gets it marked as
  // doubled.
  FEA_FACE* entry = EntryOf(feature, c.openSide[1], shared);
  if (entry && c.info.type == FEA_SLOT) entry->set_is_doubled();
  return entry != nullptr;
}

}  // namespace

std::unique_ptr<ATOMIC_FORM_FEATURE> build_atomic_feature(const FEATURE_CANDIDATE& c) {
  if (!afr_glob_ptr) return nullptr;
  std::unique_ptr<ATOMIC_FORM_FEATURE> feature = make_basic_feature(c);
  const bool hasTwoEnds = c.mode == BuildMode::twoEnds || c.mode == BuildMode::openSides;
  if (feature && hasTwoEnds && !MarkWallsAndEnds(*feature, c)) return nullptr;
  if (feature && c.mode == BuildMode::openSides && !MarkOpenSides(*feature, c)) return nullptr;
  return feature;
}
