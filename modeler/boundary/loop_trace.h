#pragma once

#include "modeler/records/records.h"

/// A loop's way through the parameters of a surface, unwrapped: in closed directions it
/// runs on over the seam. On a pole it runs along the border of the parameter range, with
/// the face on its left.
struct LoopTrace {
  struct Point {
    double at[2] = {0, 0};              // u and v
    double t = 0;                       // on the edge's curve
    const MDLCoEdge* coedge = nullptr;  // along which one came here; null for a jump
  };
  std::vector<Point> points;  // in the stored direction; the last one is the first, turns later
  int turns[2] = {0, 0};      // whole periods in u and v, positive upwards
  double area = 0;            // positive when counter-clockwise in (u, v)
};
LoopTrace Trace(const MDLLoop* loop);
/// The same on another surface of the same shape; `along`: the face runs with it.
LoopTrace Trace(const MDLLoop* loop, const MDLSurface& surface, bool along);

/// Whether the coedge's parameter curve tells its way on this surface. Closed forms are exact; a file's parameter
/// curves are only as good as its tolerance.
bool FollowsParameterCurve(const MDLCoEdge* coedge, const MDLSurface& surface);

/// Parameters of the point at `t` of the coedge's curve, in whatever period they come.
bool ParametersAt(const MDLCoEdge* coedge, double t, double uv[2]);
bool ParametersAt(const MDLCoEdge* coedge, const MDLSurface& surface, double t, double uv[2]);
/// The same for a point near one whose parameters stand in `uv`. Only where the way down from there doesn't end
/// on the edge is the whole surface searched.
bool ParametersFrom(const MDLCoEdge* coedge, const MDLSurface& surface, double t, double uv[2]);
