#include <iostream>

#include "fr/afr.h"
#include "print.h"

namespace {

const char* KindOf(const ATOMIC_FORM_FEATURE& feature) {
  const bool is_slot = feature.get_feature_type() == FEA_SLOT,
             is_corner = feature.get_feature_type() == FEA_CORNER_SLOT;
  if (feature.get_volume_type() == FEA_PROTRUSION) return is_slot || is_corner ? "rib" : "boss";
  return is_slot ? "slot" : is_corner ? "step" : "pocket";
}

/// Features that others cut into are only found by the extractors that are off at first.
void LookForCutFeatures() {
  for (const AFR_CONTROL_TYPE control :
       {AFR_CONTROL_NEW_VIRTUAL_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_GEN_THRU_FEATURE_TYPE_PREFERENCE,
        AFR_CONTROL_VIRTUAL_THRU_HOLE_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_ALLOW_ADVANCE_RECOGNITION_PHASE})
    afr_set_control_state(control, 1);
}

}  // namespace

FROutcome PrintFormFeatures(const FRBODY& body, const Numbering& number, const Blends& blends) {
  LookForCutFeatures();
  FRBODY rest;
  void* set = nullptr;
  const int count = afr_recog_atomic_features(body, rest, set);
  for (int i = 0; i < count; ++i) {
    const AFS& shape = *static_cast<const FEAT_SET*>(set)->get_afs(i);
    AFREntList<FRFACE> faces;
    for (const FEA_FACE* face = shape.get_feature()->created_face(); face; face = face->next)
      if (!face->face.isNULL()) faces.AddUnique(face->face);
    if (shape.get_feature()->get_volume_type() == FEA_DEPRESSION) blends.AddThoseBetween(faces);
    std::cout << KindOf(*shape.get_feature()) << " faces=" << number(faces) << " depth=" << shape.get_depth()
              << " axis=" << Text(shape.get_axis()) << '\n';
  }
  afr_delete_atomic_features(set);
  return {};
}
