#include "afr/features/solid_creator.h"
#include "afr/part_links.h"
#include "fr/suppression.h"

namespace {

/// The faces of a copy that stand for these: a copy has its faces in the same order.
AFREntList<FRFACE> FacesOnCopy(const MODENT_LIST& wanted, const MOD_BODY& body, const MOD_BODY& copy) {
  MODENT_LIST originals, copies;
  body.all_faces(originals);
  copy.all_faces(copies);
  AFREntList<FRFACE> found;
  for (int i = 0; i < originals.num_ents(); ++i)
    if (wanted.find(originals[i])) found.AddUnique(MOD_FACE(copies[i]));
  return found;
}

bool AreTwoCones(const ATOMIC_FORM_FEATURE& feature) {
  if (feature.num_cr_faces() != 2) return false;
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next) {
    mil_surf_type type = mil_surf_type::none;
    int curved = 0;
    face->face.surf_type(type, curved);
    if (type != mil_surf_type::cone) return false;
  }
  return true;
}

/// What one body has and the other not.
MOD_BODY Difference(MOD_BODY body, MOD_BODY other) {
  if (body.subtract(other)) return body;
  body.delete_body();
  other.delete_body();
  return {};
}

MOD_BODY RemovedVolume(const MODENT_LIST& faces, VOLUME_TYPE type) {
  const MOD_BODY body = MOD_FACE(faces[0]).body();
  if (body.isNULL()) return {};
  MOD_BODY copy = body.copy(), solid;
  lnk_cleanup_partlink_attribs(copy);
  FRVolumeFeature volume(FacesOnCopy(faces, body, copy), {}, VolumeTypeOf(type));
  const int done = FRSuppressor().DeleteFaces(copy, &volume, FRDeleteFacesControls(), &solid);
  if (done == 1 && solid.isNULL())
    return type == FEA_DEPRESSION ? Difference(copy, body.copy()) : Difference(body.copy(), copy);
  copy.delete_body();
  return solid;
}

bool Fits(const MOD_FACE& solid_face, const FEA_FACE& face) {
  const bool has_to_lie_within = face.type == AFR_FACE_SIMPLE || face.type == AFR_FACE_CLUE;
  return solid_face.geometry_is_same(face.face) &&
         (!has_to_lie_within || face.face.isOnFace(solid_face.get_point_on_face()));
}

}  // namespace

/// The part with all its features tells the volume best. Where one of them stands on the faces they only
/// come off the body from which it has been taken.
MOD_BODY DELETE_FACES_SOLID_CREATOR::Create() {
  const bool is_depression = feature_.get_volume_type() == FEA_DEPRESSION;
  if (!feature_.created_face() || (is_depression && AreTwoCones(feature_))) return {};
  MODENT_LIST on_part, on_rest;
  for (const FEA_FACE* face = feature_.created_face(); face; face = face->next) {
    on_part.add(lnk_get_partlink_face(face->face));
    on_rest.add(face->face);
  }
  const MOD_BODY solid = RemovedVolume(on_part, feature_.get_volume_type());
  return solid.isNULL() ? RemovedVolume(on_rest, feature_.get_volume_type()) : solid;
}

bool DELETE_FACES_SOLID_CREATOR::Validate(const MOD_BODY& solid) {
  MODENT_LIST faces;
  solid.all_faces(faces);
  for (FEA_FACE* list : {feature_.shared_face(), feature_.created_face()}) {
    for (FEA_FACE* face = list; face; face = face->next) {
      for (int i = 0; i < faces.num_ents() && face->second_face.isNULL(); ++i) {
        const MOD_FACE solid_face(faces[i]);
        if (!Fits(solid_face, *face)) continue;
        face->second_face = solid_face;
        const bool is_open = face->type == AFR_FACE_OPEN_SIDE || face->type == AFR_FACE_OPEN_SIDE_OF_HOST;
        if (is_open && face->face.isOnFace(solid_face.get_point_on_face())) face->type = AFR_FACE_WALL_TO_OPEN_SIDE;
      }
    }
  }
  return HaveSolidFaces(feature_);
}
