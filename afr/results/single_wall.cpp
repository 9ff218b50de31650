#include "afr/results/single_wall.h"

namespace {

/// The first face of the kind if all others of it lie on its surface.
const FEA_FACE* OnlyOne(const ATOMIC_FORM_FEATURE& feature, AFR_FACE_TYPE type) {
  const FEA_FACE* first = nullptr;
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next) {
    if (face->type != type) continue;
    if (first && !first->face.geometry_is_same(face->face)) return nullptr;
    if (!first) first = face;
  }
  return first;
}

}  // namespace

const FEA_FACE* SingleWall(const ATOMIC_FORM_FEATURE& feature) {
  return OnlyOne(feature, AFR_FACE_SIMPLE);
}

const FEA_FACE* SingleTip(const ATOMIC_FORM_FEATURE& feature) {
  for (const FEA_FACE* face = feature.created_face(); face; face = face->next)
    if (face->type != AFR_FACE_CLUE) return nullptr;
  return OnlyOne(feature, AFR_FACE_CLUE);
}
