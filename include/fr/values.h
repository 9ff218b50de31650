#pragma once

// Points, vectors, boxes, intervals, transforms and the tolerances that every module
// reads. Lengths are the model's, taken to be millimetres, angles radians. "Within t"
// means strictly less than t. Nothing throws; `int` answers are 1 for yes or done, 0 for no.

#include "fr/values/box.h"
#include "fr/values/functions.h"
#include "fr/values/intervals.h"
#include "fr/values/pointer_list.h"
#include "fr/values/tolerances.h"
#include "fr/values/transform.h"
#include "fr/values/vectors.h"
