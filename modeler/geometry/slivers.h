#pragma once

#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>

/// A spline without the slivers that rounding may leave between its last knots, or any other geometry as it is. The
/// derivatives of such a piece are only noise, and it runs off beyond its end: its neighbour takes its place, over the
/// same parameters.
Handle(Geom_Curve) WithoutSlivers(const Handle(Geom_Curve) & geom);
Handle(Geom_Surface) WithoutSlivers(const Handle(Geom_Surface) & geom);
