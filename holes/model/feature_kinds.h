#pragma once

#include "fr/holes.h"

// The kind of a hole's wall, whether its surface was given so or found by simplifying it.

inline bool IsConical(FRHoleFeatureType t) {
  return t == FRHoleFeatureType::Cone || t == FRHoleFeatureType::ConeSimplified;
}
inline bool IsToroidal(FRHoleFeatureType t) {
  return t == FRHoleFeatureType::Torus || t == FRHoleFeatureType::TorusSimplified;
}
inline bool IsSpherical(FRHoleFeatureType t) {
  return t == FRHoleFeatureType::Sphere || t == FRHoleFeatureType::SphereSimplified;
}
