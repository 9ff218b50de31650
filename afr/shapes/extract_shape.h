#pragma once

#include <memory>

#include "fr/afr/shape.h"

/// `params` holds 13 values; those that the shape doesn't have are not to be read.
SHAPE_TYPE classify_planar_face_shape(const MOD_FACE& face, double* params);
/// Null for a face without a shape.
std::unique_ptr<SHAPE> extract_shape(const MOD_FACE& face);
