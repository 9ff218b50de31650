#pragma once

#include "fr/topology/region.h"

class FR_API FRCurveUtil {
 public:
  // Whether one curve runs at a constant distance from the other, which `distance` receives.
  // Congruent curves that are shifted against each other count too. The tolerance is relative
  // to the distance.
  static int AreCurvesOffset(const MOD_EDGE& e1, const MOD_EDGE& e2, double& distance, double tolerance);
  static int AreCurvesOffset(const MOD_CURVE& c1, const MOD_CURVE& c2, double& distance, double tolerance);
  /// Between the given ends of each curve. Shifted curves do not count.
  static int AreCurvesOffset(const MOD_CURVE& c1, const MOD_CURVE& c2, double& distance, const FRPosition& start1,
                             const FRPosition& end1, const FRPosition& start2, const FRPosition& end2,
                             double tolerance);
  /// Judged by where the section curves cut the two.
  static int AreCurvesOffset(const MOD_CURVE& c1, const MOD_CURVE& c2, double& distance, const MODENT_LIST& sections,
                             double tolerance);

  static void DeleteCurves(MODENT_LIST& curves);
  /// `result` becomes a new curve; 0 when that fails.
  static int TransformCurve(const MOD_CURVE& curve, const FRTransf& transform, MOD_CURVE& result);

  /// Follows a section curve from a point on the region's boundary to where it meets the far side.
  static int GetStartAndEndOfCurve(const MOD_CURVE& section, const FRPosition& point, const FRRegion* region,
                                   FRPosition& start, FRPosition& end);
};
