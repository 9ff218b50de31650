#include "afr/results/wall_pieces.h"

#include "afr/features/open_side.h"
#include "modeler/faces/faces_near.h"

namespace {

/// The sides of the feature's solid on which walls and floors may lie. Its ends are none: the tops of what
/// stands in a pocket lie there.
std::vector<MOD_FACE> SidesOf(const ATOMIC_FORM_FEATURE& feature) {
  std::vector<MOD_FACE> sides;
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next) sides.push_back(face->second_face);
  for (const FEA_FACE* face = feature.shared_face(); face; face = face->next)
    if (IsOpenSide(*face) || face->type == AFR_FACE_WALL_TO_OPEN_SIDE) sides.push_back(face->second_face);
  return sides;
}

/// What lies flush with a hollow but has its back to it, such as the top of a lead beside it, is no wall.
bool IsPieceOf(const MOD_FACE& side, const MOD_FACE& face, VOLUME_TYPE volume) {
  if (!face.geometry_is_same(side)) return false;
  const FRPosition point = face.get_point_on_face();
  const bool looksOut = face.normal(point) % side.normal(point) > 0;
  return looksOut == (volume == FEA_PROTRUSION) && side.isOnFace(point);
}

}  // namespace

void AddWallPieces(ATOMIC_FORM_FEATURE& feature, const MOD_BODY& part) {
  for (const MOD_FACE& side : SidesOf(feature)) {
    if (side.isNULL()) continue;
    MODENT_LIST near;
    FacesNear(part, side.get_box(), near);
    for (const MOD_FACE face : near) {
      if (!IsPieceOf(side, face, feature.get_volume_type())) continue;
      FEA_FACE* const known = feature.lookup(face, 0);
      if (!known)
        feature.add_to_crf_list(face, side, AFR_FACE_SIMPLE);
      else if (IsOpenSide(*known))
        known->type = AFR_FACE_WALL_TO_OPEN_SIDE;
    }
  }
}
