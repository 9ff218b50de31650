#pragma once

#include <gtest/gtest.h>

#include "modeler/geometry/geometry.h"

// Free surfaces and curves around given geometry, as the layer keeps them.

inline MOD_SURFACE Surface(const Handle(Geom_Surface) & geom) {
  return FreeSurface(NaturalSurface(geom));
}
inline MOD_CURVE Curve(const Handle(Geom_Curve) & geom) {
  return FreeCurve(NaturalCurve(geom));
}
inline MOD_CURVE Curve(const Handle(Geom_Curve) & geom, double low, double high) {
  CurveState state = NaturalCurve(geom);
  state.low = low;
  state.high = high;
  return FreeCurve(state);
}
