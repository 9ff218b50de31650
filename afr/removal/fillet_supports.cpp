/*
 * Keeps the support lists of fillets valid when a removal makes faces merge. A point is recorded
 * on each shared face before the removal; afterwards map_merged_faces looks for a surviving shared
 * face that contains the point of a vanished one. redistribute_fillet_support_faces then rewrites
 * the lists by that map, while the vanished views still exist. With the control for filleted
 * features off, these three steps do nothing.
 */
#include "afr/removal/removal.h"

namespace {

using Data = AFR_FILLET_DATA;

struct Supports {
  FaceList spring1, spring2, cross;

  explicit Supports(const AFR_FACE* fillet) {
    fillet->get_spring_afr_faces1(spring1);
    fillet->get_spring_afr_faces2(spring2);
    fillet->get_cross_afr_faces(cross);
  }
};

AFR_FACE* MergedInto(const FEATURE_CANDIDATE& candidate, AFR_FACE* face) {
  AFR_FACE* const* into = candidate.mergedInto.Find(face);
  return into ? *into : nullptr;
}

void RemoveSupports(AFR_FACE* fillet, const FaceList& gone) {
  fillet->remove_from_spring_faces1(gone);
  fillet->remove_from_spring_faces2(gone);
  fillet->remove_from_cross_faces(gone);
}

/// The fillet leans on the faces into which its former supports went.
void FollowSupports(const FEATURE_CANDIDATE& candidate, AFR_FACE* fillet) {
  // The lists are read before the loop changes them, so a face added for one merge isn't taken for
  // a former support in the next.
  const Supports former(fillet);
  for (const auto& [gone, into] : candidate.mergedInto) {
    if (former.spring1.has(gone)) fillet->add_to_spring_faces1(into);
    if (former.spring2.has(gone)) fillet->add_to_spring_faces2(into);
    if (former.cross.has(gone)) fillet->add_to_cross_faces(into);
    RemoveSupports(fillet, {gone});
  }
}

/// A fillet that another one went into leans on that one's supports as well. A face that would
/// then be on both sides stays on the side where it was.
void InheritSupports(AFR_FACE* fillet, const AFR_FACE* gone) {
  Supports inherited(gone);
  for (FaceList* faces : {&inherited.spring1, &inherited.spring2, &inherited.cross})
    faces->take_if([](const AFR_FACE* face) { return face->isMergedFace() != 0; });
  // Read before anything is added: with A on side 1 and B on side 2, inheriting B and C for side 1
  // gives A, B, C, and taking side 2 out again leaves A and C.
  const Supports own(fillet);
  fillet->add_to_spring_faces1(inherited.spring1);
  fillet->add_to_spring_faces2(inherited.spring2);
  fillet->set_cross_face(inherited.cross);
  fillet->remove_from_spring_faces1(own.spring2);
  fillet->remove_from_spring_faces2(own.spring1);
}

}  // namespace

void record_shared_face_points(FEATURE_CANDIDATE& candidate) {
  if (!afr_controls::m_bFilletedFeature) return;
  for (AFR_FACE* face : candidate.shared) candidate.sharedPoints[face] = face->get_part_face().getPointOnFace();
}

void map_merged_faces(FEATURE_CANDIDATE& candidate, const FaceList& gone) {
  if (!afr_controls::m_bFilletedFeature) return;
  for (AFR_FACE* face : gone) {
    const FRPosition* point = candidate.sharedPoints.Find(face);
    // Only faces that were shared when the points were recorded can be mapped.
    if (!point) continue;
    for (AFR_FACE* other : candidate.shared) {
      if (gone.has(other) || !other->get_part_face().isOnFace(*point)) continue;
      candidate.mergedInto[face] = other;
      // InheritSupports leaves out faces with this flag, so that no vanished support is handed on.
      face->set_merged_flag(1);
      break;
    }
  }
}

void redistribute_fillet_support_faces(FEATURE_CANDIDATE& candidate, const FaceList& gone) {
  if (!afr_controls::m_bFilletedFeature) return;
  FaceList leaning;
  // A fillet that merged itself is left out here; its supports pass to its successor through
  // InheritSupports.
  for (const auto& entry : candidate.mergedInto)
    leaning.add(FacesAround(entry.key, Around::all_loops).take_if([&](AFR_FACE* face) {
      return face->isFilletFace() && !MergedInto(candidate, face) && !candidate.created.has(face);
    }));
  for (AFR_FACE* fillet : leaning) FollowSupports(candidate, fillet);
  for (const auto& [face, into] : candidate.mergedInto)
    if (into->isFilletFace()) InheritSupports(into, face);
  for (const AFR_FACE* face : gone)
    for (AFR_FACE* fillet :
         std::vector<AFR_FACE*>(face->get_joining_fillets().begin(), face->get_joining_fillets().end()))
      RemoveSupports(fillet, {const_cast<AFR_FACE*>(face)});
  // Both maps are keyed by views, so they are emptied before the caller takes the vanished ones
  // out of the body.
  candidate.sharedPoints = {};
  candidate.mergedInto = {};
}
