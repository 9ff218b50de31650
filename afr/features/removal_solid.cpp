#include <algorithm>

#include "afr/features/open_side.h"
#include "afr/features/solid_creator.h"
#include "afr/features/widening_holes.h"
#include "modeler/healing/changes/removal_volume.h"
#include "modeler/healing/requests/quick_removal.h"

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
    MODENT_LIST around, onPart;
    face.get_adjacent_faces(around);
    lnk_get_partlink_face(face).get_adjacent_faces(onPart);
    return around.num_ents() == onPart.num_ents() &&
           std::all_of(around.begin(), around.end(),
                       [&](const MOD_FACE& near) { return onPart.find(lnk_get_partlink_face(near)); });
  });
}

/// Much of what the searches offer is no feature: only the way that tells so in milliseconds is tried. It can't close a
/// gap round a hole that stays, as one drilled into the floor of a slot.
bool ComeOff(MOD_BODY body, const MODENT_LIST& faces) {
  if (DeleteFacesQuickly(body, faces)) return true;
  const auto hasHole = [](const MOD_FACE& face) { return face.num_loops() > face.num_external_loops(); };
  return std::any_of(faces.begin(), faces.end(), hasHole) && body.delete_faces_heal(faces);
}

/// What goes with the faces, if the part gains by it where it should. They come off for a moment only, but `trial` can
/// take them off again, unless `holes` had to go before.
MOD_BODY RemovedVolume(const MODENT_LIST& faces, const MODENT_LIST& holes, bool isDepression,
                       std::unique_ptr<TrialEdit>& trial) {
  const MOD_BODY body = MOD_FACE(faces[0]).body();
  if (body.isNULL()) return {};
  trial = std::make_unique<TrialEdit>(body);
  MOD_BODY solid;
  if (holes.num_ents() == 0 || DeleteFacesQuickly(body, holes)) {
    const RemovalVolume removal(faces);
    if (ComeOff(body, faces) && (removal.Gained() > 0) == isDepression) solid = removal.Make();
  }
  trial->TakeBack();
  if (solid.isNULL() || holes.num_ents() > 0) trial.reset();
  return solid;
}

/// Either may have a hole where the other has its point.
bool LieOnOneAnother(const MOD_FACE& a, const MOD_FACE& b) {
  return a.isOnFace(b.get_point_on_face()) || b.isOnFace(a.get_point_on_face());
}

bool Fits(const MOD_FACE& solidFace, const FEA_FACE& face) {
  const bool hasToLieWithin = face.type == AFR_FACE_SIMPLE || face.type == AFR_FACE_CLUE;
  return solidFace.geometry_is_same(face.face) && (!hasToLieWithin || LieOnOneAnother(face.face, solidFace));
}

}  // namespace

/// On the working body features that stand on this one are gone already. Only where its faces don't come off there, as
/// another feature took its share of them, the part is asked.
MOD_BODY DELETE_FACES_SOLID_CREATOR::Create() {
  const bool isDepression = m_feature.get_volume_type() == FEA_DEPRESSION;
  if (!m_feature.created_face() || (isDepression && AreTwoCones(m_feature))) return {};
  MODENT_LIST onPart, onRest;
  for (const FEA_FACE* face = m_feature.created_face(); face; face = face->next) {
    onPart.add(lnk_get_partlink_face(face->face));
    onRest.add(face->face);
  }
  const auto holesIn = [&](const MODENT_LIST& faces) {
    return isDepression ? WallsOfWideningHoles(faces) : MODENT_LIST();
  };
  const MOD_BODY solid = RemovedVolume(onRest, holesIn(onRest), isDepression, m_removal);
  if (!solid.isNULL() || AreSurroundedAsOnPart(onRest)) return solid;
  std::unique_ptr<TrialEdit> onPartOnly;
  return RemovedVolume(onPart, holesIn(onPart), isDepression, onPartOnly);
}

bool DELETE_FACES_SOLID_CREATOR::Validate(const MOD_BODY& solid) {
  MODENT_LIST faces;
  solid.all_faces(faces);
  for (FEA_FACE* list : {m_feature.shared_face(), m_feature.created_face()}) {
    for (FEA_FACE* face = list; face; face = face->next) {
      for (int i = 0; i < faces.num_ents() && face->second_face.isNULL(); ++i) {
        const MOD_FACE solidFace(faces[i]);
        if (!Fits(solidFace, *face)) continue;
        face->second_face = solidFace;
        if (IsOpenSide(*face) && face->face.isOnFace(solidFace.get_point_on_face()))
          face->type = AFR_FACE_WALL_TO_OPEN_SIDE;
      }
    }
  }
  return HaveSolidFaces(m_feature);
}
