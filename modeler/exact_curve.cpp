#include "modeler/geometry.h"

CurveState ExactCurve(const Handle(Geom_Curve) & geom, double& t0, double& t1, bool& changed) {
  changed = false;
  CurveState state = NaturalCurve(geom);
  state.low = std::min(t0, t1);
  state.high = std::max(t0, t1);
  return state;
}
