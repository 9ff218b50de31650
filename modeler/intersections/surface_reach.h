#pragma once

#include <Geom_Surface.hxx>

/// Surely without a common point. A free-form pair costs milliseconds, and most pairs
/// around a removed feature lie apart.
bool AreApart(const Handle(Geom_Surface) & a, const Handle(Geom_Surface) & b);

/// An endless extrusion cut down to where it can meet `other`, a cone without the half
/// beyond its apex; any other surface as it is. Endless ones may never return.
Handle(Geom_Surface) WithinReach(const Handle(Geom_Surface) & geom, const Handle(Geom_Surface) & other);
