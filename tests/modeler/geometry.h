#pragma once

#include <gtest/gtest.h>
#include <Geom_BezierSurface.hxx>
#include <TColgp_Array2OfPnt.hxx>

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

/// A hill 6 high on the square from (0, 0) to (10, 10), whose height only changes along y.
inline Handle(Geom_Surface) Hill() {
  TColgp_Array2OfPnt poles(1, 4, 1, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j) poles(i + 1, j + 1) = gp_Pnt(10 / 3. * i, 10 / 3. * j, j % 3 ? 8 : 0);
  return new Geom_BezierSurface(poles);
}
