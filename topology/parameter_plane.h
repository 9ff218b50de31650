#pragma once

#include <vector>

#include "fr/topology/surface_util.h"
#include "topology/periods.h"

/// The parameter plane of a face around a reference point, with both directions stretched to
/// real lengths: on a cylinder u is an angle, and angles don't compare with heights.
class ParameterPlane {
 public:
  ParameterPlane(const MOD_FACE& face, const FRCoedgeParam& reference);

  struct Trace {
    FRVector start, middle, end;
  };
  /// The way of a coedge of the face, seen from the reference point. Its middle is in the same
  /// turn of a closed face.
  Trace Of(const MOD_COEDGE& coedge) const;
  FRParPosition At(const FRVector& offset) const;
  /// The shifts under which a closed face repeats itself around the reference point.
  std::vector<FRVector> Repeats() const;

 private:
  FRVector To(double u, double v) const;

  double m_u, m_v;
  double m_scaleU, m_scaleV;
  Periods m_periods;
};
