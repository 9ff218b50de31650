#include "afr/removal/rim_removal.h"

#include <algorithm>

#include "afr/features/solid_creator.h"
#include "afr/features/widening_holes.h"
#include "afr/part_links.h"
#include "modeler/faces/faces_near.h"
#include "modeler/healing/changes/removal_volume.h"
#include "topology/coedges.h"

namespace {

constexpr int kCreated = 1, kShared = 2;  // lists of a feature's faces

/// A blend that goes all round by itself could as well be a countersink, which is a feature of its own.
bool IsRing(const MOD_FACE& blend) {
  return blend.num_external_loops() > 1;
}

/// The feature's own faces with the blends of its rim. Empty when it is open at a side: the blends there go on along
/// the edges of the part.
MODENT_LIST WithRim(const ATOMIC_FORM_FEATURE& feature, const MODENT_LIST& own, const MODENT_LIST& blends) {
  if (feature.num_sh_faces() > (feature.get_feature_sub_type() == FEA_THROUGH ? 2 : 1)) return {};
  MODENT_LIST faces = own;
  for (int i = 0; i < faces.num_ents(); ++i) {
    for (const MOD_FACE near : FacesAcrossOutline(MOD_FACE(faces[i]))) {
      const MOD_FACE onPart = lnk_get_partlink_face(near);
      if (blends.find(onPart) && !IsRing(near)) faces.add(near);
      if (!faces.find(near) && !feature.lookup(onPart, kShared)) return {};
    }
  }
  return faces;
}

/// The feature has this solid instead of its own, and notes anew which of its faces lie where.
void ReplaceSolid(ATOMIC_FORM_FEATURE& feature, const MOD_BODY& solid) {
  feature.get_solid().delete_body();
  feature.set_solid(solid);
  feature.set_solid_creation_method(FEA_SOLID_FROM_REMOVAL);
  for (FEA_FACE* list : {feature.created_face(), feature.shared_face()})
    for (FEA_FACE* face = list; face; face = face->next) face->second_face = MOD_FACE();
  DELETE_FACES_SOLID_CREATOR(feature).Validate(solid);
}

bool IsBored(const MOD_FACE& face) {
  return face.num_internal_loops() > 0;
}

}  // namespace

MODENT_LIST OwnFacesOn(const MOD_BODY& body, const ATOMIC_FORM_FEATURE& feature) {
  MODENT_LIST near, own;
  FacesNear(body, feature.get_solid().get_box(), near);
  for (const MOD_FACE face : near)
    if (feature.lookup(lnk_get_partlink_face(face), kCreated)) own.push(face);
  return own;
}

bool TakeOffWithRim(ATOMIC_FORM_FEATURE& feature, MOD_BODY& body, const MODENT_LIST& blends) {
  MODENT_LIST own = OwnFacesOn(body, feature), onPart;
  const MODENT_LIST pins = FacesOfPins(own);
  if (std::any_of(pins.begin(), pins.end(), IsBored)) return false;  // what is bored into a pin has to stay
  if (WallsOfWideningHoles(own).num_ents() > 0) return false;        // a countersink would go on widening up to the rim
  own.add(pins);
  const MODENT_LIST faces = WithRim(feature, own, blends);
  if (faces.num_ents() <= own.num_ents()) return false;
  for (const MOD_FACE face : faces)
    if (!pins.find(face)) onPart.add(lnk_get_partlink_face(face));
  const RemovalVolume removal(faces);
  TrialEdit trial(body);
  const MOD_BODY solid = body.delete_faces_heal(faces) ? removal.Make() : MOD_BODY();
  if (solid.isNULL()) return false;
  trial.Keep();
  for (const MOD_FACE face : onPart) {
    if (feature.lookup(face, kCreated)) continue;
    feature.add_to_crf_list(face, MOD_FACE(), AFR_FACE_SIMPLE);
    feature.add_to_fillet_list(face, AFR_FACE_SIMPLE);
  }
  ReplaceSolid(feature, solid);
  return true;
}
