#pragma once

#include "modeler/records/records.h"

/// The edge's curve in the parameters of a surface, by the curve's own parameter: a
/// straight line where it follows one. Null for planes, which need none, and on failure.
Handle(Geom2d_Curve) ParameterCurve(const MDLEdge* edge, const MDLSurface& surface);

/// The same for a coedge on its own face: the one in its record, or one made when first asked.
Handle(Geom2d_Curve) ParameterCurveOf(const MDLCoEdge* coedge);

/// The largest distance between the two from `low` to `high`, by samples.
double Deviation(const Geom_Curve& curve, const Geom2d_Curve& flat, const Geom_Surface& surface, double low,
                 double high);
