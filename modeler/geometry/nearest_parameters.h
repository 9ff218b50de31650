#pragma once

#include <gp_XY.hxx>
#include <vector>

#include "modeler/records/records.h"

/// Parameters of all surface points that are nearer to `p` than those around them, and than this distance.
std::vector<gp_XY> ParametersNearer(const MDLSurface& surface, const FRPosition& p, double distance);
