#pragma once

#include <cmath>

#include "fr/modeler.h"

/// A line about which something turns.
struct RevolveAxis {
  FRPosition point;
  FRUnitVector direction;

  FRPosition Foot(const FRPosition& p) const { return p.project(point, direction); }
  double Station(const FRPosition& p) const { return (p - point) % direction; }
  double Radius(const FRPosition& p) const { return p.distance(Foot(p)); }
  /// Null on the axis.
  FRUnitVector Radial(const FRPosition& p) const { return normalise(p - Foot(p)); }
  bool Holds(const FRPosition& p) const { return Radius(p) < FR_RESABS; }
  /// The foot of a point on the plane across the axis.
  FRPosition Flat(const FRPosition& p) const { return p.project_on_plane(point, direction); }
  /// From one point to the other, by the shorter way: positive right-handed.
  double Turn(const FRPosition& from, const FRPosition& to) const {
    const FRUnitVector a = Radial(from), b = Radial(to);
    return std::atan2((a * b) % direction, a % b);
  }
};
