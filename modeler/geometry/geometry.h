#pragma once

#include "modeler/records/records.h"

// Geometry shared by import, editing and queries.

/// Brings a surface into the form that the layer keeps: no trimming around it, spline,
/// swept and revolved surfaces that are elementary replaced by those (`fitted` for
/// splines), closed directions periodic. `bounds` (u low, u high, v low, v high) limit
/// the part that has to fit. `changed` tells that parameters are no longer the old ones.
/// `seam`: how far apart the borders of a closed direction may lie.
SurfaceState ExactSurface(const Handle(Geom_Surface) & geom, const double bounds[4], bool& changed,
                          double seam = FR_KERN_RESABS);

/// The same for a curve between two parameters, which come back as those of the new curve.
CurveState ExactCurve(const Handle(Geom_Curve) & geom, double& t0, double& t1, bool& changed);

/// A spline whose ends meet as a periodic one with the same parameters; others as they are.
Handle(Geom_Curve) PeriodicIfClosed(const Handle(Geom_Curve) & geom);

/// The curve state in its natural extent: 1e5 to each side of an unbounded one's root.
CurveState NaturalCurve(const Handle(Geom_Curve) & geom);
SurfaceState NaturalSurface(const Handle(Geom_Surface) & geom);

/// Free records around geometry, owned by the handle.
MOD_SURFACE FreeSurface(const SurfaceState& state);
MOD_CURVE FreeCurve(const CurveState& state);

/// Period of a closed direction, 0 for an open one.
double PeriodU(const Handle(Geom_Surface) & geom);
double PeriodV(const Handle(Geom_Surface) & geom);
double Period(const Handle(Geom_Curve) & geom);
/// u (0) or v (1) runs round a point at this end of the other parameter: a pole or apex.
bool HasPole(const Handle(Geom_Surface) & geom, int direction, bool high);
/// A ball or ring, which may be a face without any loop.
bool HasNoBorder(const Handle(Geom_Surface) & geom);
/// `t` shifted by whole periods into [low, low + period); as it is for period 0.
double IntoPeriod(double t, double low, double period);

/// Parameters of the point of the unlimited geometry nearest to `p`.
bool NearestParameters(const MDLSurface& surface, const FRPosition& p, double& u, double& v);
/// The same for a point whose nearest one is not far from `u`, `v`: without a search of the whole surface.
bool NearestParametersFrom(const MDLSurface& surface, const FRPosition& p, double& u, double& v);
/// The surface is surely farther from the point than that. Told without a search where it is far.
bool IsFarther(const MDLSurface& surface, const FRPosition& p, double distance);
/// Between points this far apart a general surface bends at most once. No such measure for elementary ones.
double SpacingOf(const MDLSurface& surface);
bool NearestParameter(const MDLCurve& curve, const FRPosition& p, double& t);
/// Of the stretch between two parameters, the lower one first.
double LengthOf(const CurveState& curve, double low, double high);
/// The nearest within [low, high], ends included.
bool NearestWithin(const MDLCurve& curve, double low, double high, const FRPosition& p, FRPosition& foot, double& t);

/// Puts the window of the face's surface so that the face lies in its middle.
void ChooseWindow(MDLFace* face);
