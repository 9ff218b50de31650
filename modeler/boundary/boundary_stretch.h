#pragma once

#include "modeler/records/records.h"

/// A piece of a face's boundary in the parameters of a surface on which neither u nor v
/// turns back, so that a line of constant u or v meets it at most once.
struct Stretch {
  const MDLCoEdge* coedge;  // null for a jump, as along the border of the range at a pole
  double t[2];              // on the edge's curve
  double at[2][2];          // u and v at both ends, unwrapped
  bool straight;            // in the parameter plane

  double Low(int d) const { return std::min(at[0][d], at[1][d]); }
  double High(int d) const { return std::max(at[0][d], at[1][d]); }
};

/// The loops of a face in order. `along`: the face's stored normal is that of `surface`, which
/// has the shape of the face's own.
std::vector<Stretch> CutBoundary(const std::vector<const MDLLoop*>& loops, const MDLSurface& surface, bool along);

/// Parameters at `t`, unwrapped as the stretch is, and how fast they change with t.
void ParametersOn(const Stretch& stretch, const MDLSurface& surface, double t, double uv[2]);
void RatesOn(const Stretch& stretch, const MDLSurface& surface, double t, const double uv[2], double rates[2]);
