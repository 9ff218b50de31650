#include "afr/adjacency.h"
#include "afr/features/widening_holes.h"
#include "afr/part_links.h"
#include "afr/removal/removal.h"
#include "modeler/booleans/splice.h"
#include "modeler/healing/checks/sound_removal.h"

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
    const bool joinsEnds = wall->get_dts6() < 1 && (!c.firstEnd || is_adjacent_face(wall, c.firstEnd)) &&
                           (!c.secondEnd || is_adjacent_face(wall, c.secondEnd));
    if (joinsEnds) continue;
    c.created.remove(wall);
    c.shared.add(wall);
  }
}

bool RemoveByBoolean(const FEATURE_CANDIDATE& candidate, MOD_BODY& body, const MOD_BODY& tool, MODENT_LIST& touched) {
  const int numFaces = body.num_faces();
  TrialEdit trial(body);
  if (Combine(candidate, body, tool, touched) == Combined::yes) {
    if (!MayTake(candidate, numFaces - body.num_faces())) return false;
  } else {
    const bool mayHeal = candidate.mode == BuildMode::oneEnd || candidate.mode == BuildMode::fewFaces;
    if (candidate.info.type == FEA_GENERIC_HOLE || !mayHeal || !MayHeal(candidate)) return false;
    if (!HealFaces(body, PartFaces(candidate.created))) return false;
  }
  trial.Keep();
  return true;
}

/// What the removal leaves of the feature's faces stands for none of the part's any more. The links are back when the
/// volume stays.
class UnlinkedFaces {
 public:
  explicit UnlinkedFaces(const FaceList& faces) {
    for (const AFR_FACE* face : faces) {
      m_links.emplace_back(face->get_part_face(), lnk_get_partlink_face(face->get_part_face()));
      lnk_cleanup_face_partlink(face->get_part_face());
    }
  }
  ~UnlinkedFaces() {
    for (const auto& [face, partFace] : m_links) lnk_make_partlink(face, partFace);
  }
  UnlinkedFaces(const UnlinkedFaces&) = delete;
  UnlinkedFaces& operator=(const UnlinkedFaces&) = delete;
  void Keep() { m_links.clear(); }

 private:
  std::vector<std::pair<MOD_FACE, MOD_FACE>> m_links;
};

/// The change that was tried is made again. Where just the faces are deleted, those around them change.
bool RepeatRemoval(const FEATURE_CANDIDATE& candidate, MODENT_LIST& touched) {
  MODENT_LIST changed = candidate.touched;
  if (changed.num_ents() == 0)
    for (const AFR_FACE* face : candidate.created) face->get_part_face().get_edge_and_vertex_adjacent_faces(changed);
  if (!candidate.removal || !candidate.removal->Repeat()) return false;
  candidate.removal->Keep();
  for (const MOD_FACE face : changed)
    if (face.is_live()) touched.add(face);
  return true;
}

}  // namespace

/// Nearly every volume fits exactly into the hollow, or is a whole part of the body. Only for the others the whole body
/// is needed.
Combined Combine(const FEATURE_CANDIDATE& candidate, MOD_BODY& body, const MOD_BODY& tool, MODENT_LIST& touched) {
  const bool fills = candidate.info.volume == FEA_DEPRESSION;
  Fit fit = Fit::unknown;
  const bool isSound = ChangeSoundly(body, tool.get_box(), [&] {
    fit = SpliceIfFits(body, tool, fills, touched);
    if (fit == Fit::exact) return true;
    if (fit == Fit::overlaps && candidate.mustBalance) return false;
    return (fills ? body.unite(tool, &touched) : body.subtract(tool, nullptr, &touched)) != 0;
  });
  if (isSound) return Combined::yes;
  return fit == Fit::overlaps && candidate.mustBalance ? Combined::overlaps : Combined::no;
}

bool MayTake(const FEATURE_CANDIDATE& candidate, int numFaces) {
  return candidate.info.type != FEA_GENERIC_HOLE || numFaces == candidate.created.size();
}

bool suppress_feature_volume(FEATURE_CANDIDATE& candidate, MOD_BODY tool, AFR_BODY& body) {
  MOD_BODY& working = body.part_body_for_update();
  if (candidate.mode == BuildMode::twoEnds) reassign_side_faces(candidate);
  if (IsTooLarge(candidate, working, tool)) {
    tool.delete_body();
    return false;
  }
  if (!candidate.removal) candidate.removal = try_to_delete_faces(candidate, working, tool);
  if (!candidate.removal && candidate.info.volume == FEA_DEPRESSION)
    LeaveRoomForHoles(PartFaces(candidate.created), tool);
  UnlinkedFaces unlinked(candidate.created);
  MODENT_LIST touched;
  bool isRemoved = PassesIntrusionTest(candidate, working, tool);
  if (isRemoved) {
    record_shared_face_points(candidate);
    isRemoved = RepeatRemoval(candidate, touched) || RemoveByBoolean(candidate, working, tool, touched);
  }
  tool.delete_body();
  if (!isRemoved) return false;
  unlinked.Keep();
  afr_notify_application(FRMsg::POST_SUPPRESSION, &working);
  update_faces_after_removal(candidate, body, touched);
  return true;
}
