/*
 * Decides which inner loops are left out of a face's numbers. A PassingOverRoundMouths object
 * governs a flag shared by all faces, and IsPassedOver reads it before testing the loop's shape,
 * so the same face can have different numbers inside and outside that object's life.
 */
#include "afr/model/round_mouth.h"

#include "afr/model/face_list.h"

bool is_loop_closed_by_single_face(const AFR_LOOP* loop) {
  if (!loop || !loop->starts_along_one_face()) return false;
  const AFR_COEDGE* first = loop->first_coedge();
  if (first->next() == first) return true;
  const AFR_FACE* across = first->get_neighbour();
  if (HasTwoRims(across)) return true;
  return FacesBeyondFillets(loop->get_owner()).size() <= 1 && across->get_mil_face_type() != mil_surf_type::none &&
         !IsPlane(across);
}

namespace {

bool g_is_passing = false;

}  // namespace

bool AreRoundHolesWanted() {
  return afr_controls::m_bFeatureTypePreference == 1 && afr_controls::m_bHoleFeatureTypePreference == 1 &&
         afr_controls::m_bHoleRoundFeatureType == 1;
}

PassingOverRoundMouths::PassingOverRoundMouths() {
  g_is_passing = !AreRoundHolesWanted() && !afr_controls::m_bGenericBlindHoleFeatureTypePreference;
}

// Clears the flag instead of restoring it, so two of these must not overlap in time.
PassingOverRoundMouths::~PassingOverRoundMouths() {
  g_is_passing = false;
}

bool IsPassedOver(const AFR_LOOP* loop) {
  return g_is_passing && !loop->is_external() && is_loop_closed_by_single_face(loop);
}
