#include "afr/results/wall_pieces.h"

#include "modeler/faces/faces_near.h"

namespace {

bool IsOpenSide(const FEA_FACE& face) {
  return face.type == AFR_FACE_OPEN_SIDE || face.type == AFR_FACE_OPEN_SIDE_OF_HOST;
}

/// The sides of the feature's solid on which walls and floors may lie. Its ends are none: the tops of what
/// stands in a pocket lie there.
std::vector<MOD_FACE> SidesOf(const ATOMIC_FORM_FEATURE& feature) {
  std::vector<MOD_FACE> sides;
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next) sides.push_back(face->second_face);
  for (const FEA_FACE* face = feature.shared_face(); face; face = face->next)
    if (IsOpenSide(*face) || face->type == AFR_FACE_WALL_TO_OPEN_SIDE) sides.push_back(face->second_face);
  return sides;
}

}  // namespace

void AddWallPieces(ATOMIC_FORM_FEATURE& feature, const MOD_BODY& part) {
  for (const MOD_FACE& side : SidesOf(feature)) {
    if (side.isNULL()) continue;
    MODENT_LIST near;
    FacesNear(part, side.get_box(), near);
    for (const MOD_FACE face : near) {
      if (!face.geometry_is_same(side) || !side.isOnFace(face.get_point_on_face())) continue;
      FEA_FACE* const known = feature.lookup(face, 0);
      if (!known)
        feature.add_to_crf_list(face, side, AFR_FACE_SIMPLE);
      else if (IsOpenSide(*known))
        known->type = AFR_FACE_WALL_TO_OPEN_SIDE;
    }
  }
}
