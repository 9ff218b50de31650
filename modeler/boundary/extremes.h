#pragma once

#include "modeler/records/records.h"

/// Points of an edge that reach farthest and least along a direction.
struct Extremes {
  FRPosition farthest, nearest;
};
Extremes ExtremesOf(const MDLEdge* edge, const FRVector& direction);
