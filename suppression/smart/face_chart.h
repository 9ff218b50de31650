#pragma once

#include "fr/modeler.h"

/// Directions on a face as they turn to the left or right of each other seen from outside:
/// in space on a plane, on other surfaces in the parameter plane, measured in lengths.
class FaceChart {
 public:
  explicit FaceChart(const MOD_FACE& face);

  FRUnitVector StartTangent(const MOD_COEDGE& coedge) const;
  FRUnitVector EndTangent(const MOD_COEDGE& coedge) const;
  /// From one point of the face to another, the shorter way round; null when they coincide.
  FRVector Chord(const FRPosition& from, const FRPosition& to) const;
  /// In (-pi, pi], positive for a turn to the left.
  double SignedAngle(const FRVector& from, const FRVector& to) const;
  /// Positive when `to` lies on the left.
  double Turn(const FRVector& from, const FRVector& to) const { return (from * to) % m_up; }

 private:
  FRUnitVector TangentAt(const MOD_COEDGE& coedge, double parameter) const;

  const MOD_FACE m_face;
  const bool m_planar;
  FRUnitVector m_up;
};
