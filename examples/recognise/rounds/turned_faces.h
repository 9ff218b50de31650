#pragma once

#include "fr/modeler.h"

// Faces that go around an axis, as on a turned part.

struct Axis {
  double Along(const FRPosition& point) const { return (point - root) % direction; }
  double Radius(const FRPosition& point) const { return (point - root - direction * Along(point)).len(); }

  FRPosition root;
  FRUnitVector direction;
};

bool GoesAround(const MOD_FACE& face, const Axis& axis);
/// A half round that is drawn as any surface has none but that of a circle in its border.
bool FindAxis(const MOD_FACE& face, Axis& axis);
