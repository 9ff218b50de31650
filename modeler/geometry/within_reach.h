#pragma once

#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>

/// False where a spline's pole is no number, or so far away that Open CASCADE crashes on what it computes with it.
bool IsWithinReach(const Handle(Geom_Surface) & surface);
bool IsWithinReach(const Handle(Geom_Curve) & curve);
