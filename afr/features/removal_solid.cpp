#include <algorithm>

#include "afr/features/solid_creator.h"
#include "afr/part_links.h"
#include "modeler/healing/quick_removal.h"
#include "modeler/healing/removal_volume.h"

namespace {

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

/// Whether no feature has gone next to the faces yet, so that the part would answer what the working body does.
bool AreSurroundedAsOnPart(const MODENT_LIST& faces) {
  return std::all_of(faces.begin(), faces.end(), [](const MOD_FACE& face) {
    MODENT_LIST around, on_part;
    face.get_adjacent_faces(around);
    lnk_get_partlink_face(face).get_adjacent_faces(on_part);
    return around.num_ents() == on_part.num_ents() &&
           std::all_of(around.begin(), around.end(),
                       [&](const MOD_FACE& near) { return on_part.find(lnk_get_partlink_face(near)); });
  });
}

/// Much of what the searches offer is no feature: only the way that tells so in milliseconds is tried. It can't close a
/// gap round a hole that stays, as one drilled into the floor of a slot.
bool ComeOff(MOD_BODY body, const MODENT_LIST& faces) {
  if (DeleteFacesQuickly(body, faces)) return true;
  const auto has_hole = [](const MOD_FACE& face) { return face.num_loops() > face.num_external_loops(); };
  return std::any_of(faces.begin(), faces.end(), has_hole) && body.delete_faces_heal(faces);
}

/// What goes with the faces. They come off for a moment only, but `trial` can take them off again.
MOD_BODY RemovedVolume(const MODENT_LIST& faces, std::unique_ptr<TrialEdit>& trial) {
  const MOD_BODY body = MOD_FACE(faces[0]).body();
  if (body.isNULL()) return {};
  const RemovalVolume removal(faces);
  trial = std::make_unique<TrialEdit>(body);
  const MOD_BODY solid = ComeOff(body, faces) ? removal.Make() : MOD_BODY();
  trial->TakeBack();
  if (solid.isNULL()) trial.reset();
  return solid;
}

bool Fits(const MOD_FACE& solid_face, const FEA_FACE& face) {
  const bool has_to_lie_within = face.type == AFR_FACE_SIMPLE || face.type == AFR_FACE_CLUE;
  return solid_face.geometry_is_same(face.face) &&
         (!has_to_lie_within || face.face.isOnFace(solid_face.get_point_on_face()));
}

}  // namespace

/// On the working body features that stand on this one are gone already. Only where its faces don't come off there, as
/// another feature took its share of them, the part is asked.
MOD_BODY DELETE_FACES_SOLID_CREATOR::Create() {
  const bool is_depression = feature_.get_volume_type() == FEA_DEPRESSION;
  if (!feature_.created_face() || (is_depression && AreTwoCones(feature_))) return {};
  MODENT_LIST on_part, on_rest;
  for (const FEA_FACE* face = feature_.created_face(); face; face = face->next) {
    on_part.add(lnk_get_partlink_face(face->face));
    on_rest.add(face->face);
  }
  const MOD_BODY solid = RemovedVolume(on_rest, removal_);
  if (!solid.isNULL() || AreSurroundedAsOnPart(on_rest)) return solid;
  std::unique_ptr<TrialEdit> on_part_only;
  return RemovedVolume(on_part, on_part_only);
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
