#pragma once

#include "fr/afr/atomic_feature.h"

/// Whether nothing but air, or the feature that this one lies in, is beyond the face.
inline bool IsOpenSide(const FEA_FACE& face) {
  return face.type == AFR_FACE_OPEN_SIDE || face.type == AFR_FACE_OPEN_SIDE_OF_HOST;
}
