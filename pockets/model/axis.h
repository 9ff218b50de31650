#pragma once

#include "fr/pockets/cluster.h"

/// The axis of a pocket or of a cluster.
template <class Pocket>
FRUnitVector AxisOf(const Pocket& pocket) {
  double axis[3];
  pocket.GetAxis(axis);
  return FRUnitVector(axis);
}
