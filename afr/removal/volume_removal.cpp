#include <cmath>

#include "afr/adjacency.h"
#include "afr/part_links.h"
#include "afr/removal/removal.h"

namespace {

double BoxVolume(const MOD_BODY& body) {
  const FRBox box = body.get_box();
  return box.x_range().length() * box.y_range().length() * box.z_range().length();
}

/// A protrusion that is not a plain boss can't be half of the part.
bool IsTooLarge(const FEATURE_CANDIDATE& candidate, const MOD_BODY& body, const MOD_BODY& tool) {
  return candidate.info.type != FEA_HOLE && candidate.info.volume == FEA_PROTRUSION &&
         BoxVolume(tool) > 0.5 * BoxVolume(body) + FR_RESABS;
}

/// Between two ends only those walls go that join them alone; the others go on in the part.
void reassign_side_faces(FEATURE_CANDIDATE& c) {
  for (AFR_FACE* wall : c.side) {
    const bool joins_ends = wall->get_dts6() < 1 && (!c.first_end || is_adjacent_face(wall, c.first_end)) &&
                            (!c.second_end || is_adjacent_face(wall, c.second_end));
    if (joins_ends) continue;
    c.created.remove(wall);
    c.shared.add(wall);
  }
}

int Combine(VOLUME_TYPE volume, MOD_BODY& body, const MOD_BODY& tool, MODENT_LIST* touched) {
  return volume == FEA_DEPRESSION ? body.unite(tool, touched) : body.subtract(tool, nullptr, touched);
}

/// For a feature of any shape: whether on a copy exactly its own faces go.
bool TakesItsFacesOnly(const FEATURE_CANDIDATE& candidate, const MOD_BODY& body, const MOD_BODY& tool) {
  MOD_BODY trial = body.copy(), trial_tool = tool.copy();
  const int before = trial.num_faces();
  if (!Combine(candidate.info.volume, trial, trial_tool, nullptr)) trial_tool.delete_body();
  const int after = trial.num_faces();
  trial.delete_body();
  return before - after == candidate.created.size();
}

bool RemoveByBoolean(const FEATURE_CANDIDATE& candidate, MOD_BODY& body, const MOD_BODY& tool, MODENT_LIST& touched) {
  if (candidate.info.type == FEA_GENERIC_HOLE && !TakesItsFacesOnly(candidate, body, tool)) return false;
  if (Combine(candidate.info.volume, body, tool, &touched)) return true;
  const bool may_heal = candidate.mode == BuildMode::one_end || candidate.mode == BuildMode::few_faces;
  return may_heal && MayHeal(candidate) && HealFaces(body, PartFaces(candidate.created));
}

/// Where deleting its faces takes the feature off, the faces around change.
bool RemoveFaces(const FEATURE_CANDIDATE& candidate, MODENT_LIST& touched) {
  MODENT_LIST around;
  for (const AFR_FACE* face : candidate.created) face->get_part_face().get_edge_and_vertex_adjacent_faces(around);
  if (!candidate.removal || !candidate.removal->Repeat()) return false;
  candidate.removal->Keep();
  for (const MOD_FACE face : around)
    if (face.is_live()) touched.add(face);
  return true;
}

}  // namespace

bool suppress_feature_volume(FEATURE_CANDIDATE& candidate, MOD_BODY tool, AFR_BODY& body) {
  MOD_BODY& working = body.part_body_for_update();
  if (candidate.mode == BuildMode::two_ends) reassign_side_faces(candidate);
  const bool is_too_large = IsTooLarge(candidate, working, tool);
  if (!is_too_large && !candidate.removal) candidate.removal = try_to_delete_faces(candidate, working, tool);
  if (is_too_large || !PassesIntrusionTest(candidate, working, tool)) {
    tool.delete_body();
    return false;
  }
  const FaceList created = candidate.created;
  std::vector<MOD_FACE> part_faces;
  for (const AFR_FACE* face : created) {
    part_faces.push_back(lnk_get_partlink_face(face->get_part_face()));
    lnk_cleanup_face_partlink(face->get_part_face());
  }
  record_shared_face_points(candidate);
  MODENT_LIST touched;
  const bool is_removed = RemoveFaces(candidate, touched) || RemoveByBoolean(candidate, working, tool, touched);
  tool.delete_body();
  if (!is_removed) {
    for (int i = 0; i < created.size(); ++i) lnk_make_partlink(created[i]->get_part_face(), part_faces[i]);
    return false;
  }
  afr_notify_application(FRMsg::POST_SUPPRESSION, &working);
  update_faces_after_removal(candidate, body, touched);
  return true;
}
