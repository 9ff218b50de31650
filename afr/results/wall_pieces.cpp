#include "afr/results/wall_pieces.h"

#include "modeler/faces/faces_near.h"

namespace {

/// The sides of the feature's solid that are its own, one wherever the part has a wall or floor of it.
std::vector<MOD_FACE> OwnSides(const ATOMIC_FORM_FEATURE& feature) {
  std::vector<MOD_FACE> sides;
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next) sides.push_back(face->second_face);
  for (const FEA_FACE* face = feature.shared_face(); face; face = face->next)
    if (face->type == AFR_FACE_WALL_TO_OPEN_SIDE) sides.push_back(face->second_face);
  return sides;
}

}  // namespace

void AddWallPieces(ATOMIC_FORM_FEATURE& feature, const MOD_BODY& part) {
  for (const MOD_FACE& side : OwnSides(feature)) {
    if (side.isNULL()) continue;
    MODENT_LIST near;
    FacesNear(part, side.get_box(), near);
    for (const MOD_FACE face : near)
      if (face.geometry_is_same(side) && !feature.lookup(face, 0) && side.isOnFace(face.get_point_on_face()))
        feature.add_to_crf_list(face, side, AFR_FACE_SIMPLE);
  }
}
