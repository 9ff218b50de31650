/*
 * Chains a feature's created faces and recognises coaxial holes.
 */
#include "fr/afr/atomic_feature.h"

FEA_FACE* ATOMIC_FORM_FEATURE::add_to_crf_list(const MOD_FACE& face, AFR_FACE_TYPE type) {
  FEA_FACE* const last = m_created.empty() ? nullptr : &m_created.back();
  m_created.push_back({face, type, nullptr});
  // The pointer last is used after push_back, so m_created has to keep its elements in place.
  if (last) last->next = &m_created.back();
  return &m_created.back();
}

int is_coax_hole_chain(const ATOMIC_FORM_FEATURE* feature) {
  return feature && feature->get_feature_type() == FEA_HOLE && feature->is_coax_hole();
}
