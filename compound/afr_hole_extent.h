#pragma once

#include "fr/afr/feature_shape.h"

/// The face that a round hole's measures are read from; null without one.
const FEA_FACE* WallOf(const ATOMIC_FORM_FEATURE* feature);

/// The wall as a cone; an angle of 0 means a cylinder. The axis of a cone points to its wider end.
struct HoleWall {
  FRPosition position;
  FRUnitVector axis;
  double radius = 0, angle = 0;
};
bool first_wall_cylinder_params(const AFS& hole, HoleWall& wall);

/// How far a hole reaches along its axis, and its radii at the first and the second end.
struct HoleExtent {
  double depth = 0, radius1 = 0, radius2 = 0;
};
HoleExtent compute_afr_hole_extent(const AFS& hole, const FRUnitVector& axis, const FRPosition& onAxis);
