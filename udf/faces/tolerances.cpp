/*
 * Defines the tolerances and angle constants; UDF_ANGLE_TOL and UDF_RESNOR are compared with
 * angles in radians.
 */
#include "fr/udf/tolerances.h"

double udf_tols::UDF_TOL = 0.01;
double udf_tols::UDF_ANGLE_TOL = 0.01;
double udf_tols::UDF_RESABS = 1e-06;
double udf_tols::UDF_RESNOR = 1e-10;
double udf_tols::FR_PI = 3.14159265358979;
double udf_tols::UDF_ZERO = 1e-11;
double udf_tols::UDF_DEFAULT_ANGLE = 10.0;
double udf_tols::UDF_DRAFT_ANGLE = 0.15;
