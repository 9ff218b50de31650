/*
 * Takes features from the faces of the working body to those of the part, by the links that the
 * faces carry. What remains of the working body at the end becomes a feature too, which is
 * relinked in the same way. The entries' second faces, those of the solid, are left as they are.
 */
#include "afr/features/confirmation.h"
#include "fr/topology.h"
#include "topology/coedges.h"

namespace {

/// The face of the part that a new face of the working body continues: one next to its neighbours
/// there, on the same surface.
MOD_FACE FindContinuedFace(const MOD_FACE& face) {
  // Stays null if no face near there lies on the same surface; among several the last one counts.
  MOD_FACE found;
  for (const MOD_FACE beside : FacesAround(face))
    for (const MOD_FACE onPart : FacesAround(lnk_get_partlink_face(beside)))
      if (onPart.geometry_is_same(face)) found = onPart;
  return found;
}

void Relink(FEA_FACE* list) {
  for (; list; list = list->next) list->face = lnk_get_partlink_face(list->face);
}

}  // namespace

bool relink_feature_to_part(ATOMIC_FORM_FEATURE& feature) {
  const bool isBoss = feature.get_feature_type() == FEA_HOLE && feature.get_feature_sub_type() == FEA_BLIND &&
                      feature.get_volume_type() == FEA_PROTRUSION;
  for (FEA_FACE* created = feature.created_face(); created; created = created->next) {
    const MOD_FACE onPart = lnk_get_partlink_face(created->face);
    // The search needs the face of the working body, so it has to run before the entry is
    // overwritten.
    created->face = onPart.isNULL() && isBoss ? FindContinuedFace(created->face) : onPart;
    // Entries before this one point to the part by now, so after a failure the feature is changed
    // in part.
    if (created->face.isNULL() && isBoss) return false;
  }
  Relink(feature.shared_face());
  Relink(feature.fillet_face());
  return true;
}

std::unique_ptr<ATOMIC_FORM_FEATURE> make_base_solid_feature(const MOD_BODY& body) {
  auto feature = std::make_unique<ATOMIC_FORM_FEATURE>();
  feature->set_type(FEA_BASE);
  feature->set_subtype(FEA_ANY_BASE);
  feature->set_volumetype(FEA_PROTRUSION);
  feature->set_sweep_info(0, 0.0);
  feature->set_solid(body);
  MODENT_LIST faces;
  body.all_faces(faces);
  FRExtrudeParams prism;
  if (FRBodyUtil::IsExtrude(body, prism)) {
    feature->set_subtype(FEA_DOUBLE_BLIND);
    // The ends go in first and leave the list, so that they aren't entered again as simple faces.
    // As the two clues they answer for the first and the second end.
    for (const MOD_FACE& end : {prism.start_face, prism.end_face}) {
      faces.remove(end);
      feature->add_to_crf_list(end, end, AFR_FACE_CLUE);
    }
  }
  for (const MOD_FACE face : faces) feature->add_to_crf_list(face, face, AFR_FACE_SIMPLE);
  // Can't fail here, as only a boss does and the type is FEA_BASE.
  relink_feature_to_part(*feature);
  return feature;
}
