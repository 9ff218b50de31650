#pragma once

#include "fr/export.h"

/// What a host may tune. The library reads each value when it needs it. Angles are in radians.
class FR_API udf_tols {
 public:
  static double UDF_TOL;
  static double UDF_ANGLE_TOL;  // how far an angle may be off where a template isn't relaxed
  static double UDF_RESABS;
  static double UDF_RESNOR;  // what still counts as parallel or as a right angle
  static double FR_PI;       // how far other angles may be off, unless a template says so itself
  static double UDF_ZERO;
  static double UDF_DEFAULT_ANGLE;
  static double UDF_DRAFT_ANGLE;  // the same for right angles and parallels, where they are relaxed
};
