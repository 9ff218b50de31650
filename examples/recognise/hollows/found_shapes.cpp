#include "found_shapes.h"

namespace {

/// Features that others cut into are only found by the extractors that are off at first.
void LookForCutFeatures() {
  for (const AFR_CONTROL_TYPE control :
       {AFR_CONTROL_NEW_VIRTUAL_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_GEN_THRU_FEATURE_TYPE_PREFERENCE,
        AFR_CONTROL_VIRTUAL_THRU_HOLE_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_GENERIC_BLIND_HOLE_FEATURE_TYPE_PREFERENCE,
        AFR_CONTROL_ALLOW_ADVANCE_RECOGNITION_PHASE})
    afr_set_control_state(control, 1);
  // The rules here judge by the faces as they are: where one is in pieces, each may belong to another feature.
  afr_set_control_state(AFR_CONTROL_ALLOW_REMOVE_REDUNDANT_TOPOLOGY, 0);
}

}  // namespace

FoundShapes::FoundShapes(const Part& part) {
  LookForCutFeatures();
  const int count = afr_recog_atomic_features(part.body, m_rest, m_set);
  for (int i = 0; i < count; ++i) m_shapes.emplace_back(*static_cast<const FEAT_SET*>(m_set)->get_afs(i), part.blends);
}
