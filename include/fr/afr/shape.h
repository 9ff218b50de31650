#pragma once

#include <string>
#include <vector>

#include "fr/modeler.h"

/// What the outline of a planar face looks like.
enum SHAPE_TYPE : int {
  SHAPE_NONE = 0,
  SHAPE_PLAIN_RECTANGLE = 1,
  SHAPE_RECTANGLE = 2,  // corners sharp or round
  SHAPE_CIRCLE = 3,
  SHAPE_IRREGULAR = 4,
  SHAPE_OBROUND = 5,
  SHAPE_U = 6,
  SHAPE_TEE = 7,
};

/// The outline of a feature's end: its name, "RECTANGLE" or the like, and its measures by name.
struct FR_API SHAPE {
  struct Parameter {
    std::string name;
    double value = 0.0;
  };

  std::string name;
  /// The centre of a circle, the centroid of others.
  FRPosition location;
  std::vector<Parameter> parameters;
};

/// The class of a planar face, with its measures in `params`, which holds 13.
FR_API SHAPE_TYPE afr_get_lpface_inf(const FRFACE& face, const double* params);

/// 1 for four straight sides at right angles.
FR_API int IsRectangular(MOD_FACE face, double& length, double& width);
