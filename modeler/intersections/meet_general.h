#pragma once

#include <vector>

#include "modeler/records/records.h"

/// Parameters at which a curve meets a surface that has no closed form, in order. The curve bends little between two
/// of the stops.
std::vector<double> MeetGeneral(const CurveState& curve, const MDLSurface& surface, const std::vector<double>& stops);
