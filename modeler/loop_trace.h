#pragma once

#include "modeler/records.h"

/// A loop's way through the parameters of its face's surface, unwrapped: in closed
/// directions it runs on over the seam. On a pole it runs along the border of the
/// parameter range, with the face on its left.
struct LoopTrace {
  std::vector<FRParPosition> points;  // in the stored direction; the last one is the first, turns later
  int turns[2] = {0, 0};              // whole periods in u and v, positive upwards
  FRInterval range[2];
  double area = 0;  // positive when counter-clockwise in (u, v)
};
LoopTrace Trace(const MDLLoop* loop);

/// Parameters of the point at `t` of the coedge's curve, in whatever period they come.
bool ParametersAt(const MDLCoEdge* coedge, double t, double uv[2]);
