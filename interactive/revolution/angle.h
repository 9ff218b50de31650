#pragma once

#include "interactive/revolution/surfaces.h"

/// A turn about an axis: `angle` leads from `start` to `end`, right-handed.
struct RevolveTurn {
  double angle = 0;
  FRPosition start, end;

  bool IsPartial() const { return angle > FR_RESABS && angle < 2 * FR_PI - FR_RESABS; }
  /// Level with the axis' point; of a full turn opposite the start.
  FRPosition Middle(const RevolveAxis& axis) const {
    const FRVector out = (IsPartial() ? axis.Flat(start) : start) - axis.point;
    return axis.point + out * GetRotateTransf(angle / 2, axis.direction);
  }
};

/// Of an arc about the axis, whose middle tells which way it goes; 0 for one that starts or ends on it.
double GetArcAngleAboutAxis(const FRPosition& start, const FRPosition& end, const FRPosition& middle,
                            const RevolveAxis& axis);
/// The smallest turn that covers the points; false when there are fewer than two, or one lies on the axis.
bool GetAngularSpanAboutAxis(const std::vector<FRPosition>& points, const RevolveAxis& axis, double& angle);

/// Of the faces, by whichever way of measuring suits them.
RevolveTurn MeasureTurn(const AFREntList<FRFACE>& faces, const RevolveAxis& axis);
