#pragma once

#include "modeler/records.h"

/// Where an edge starts and ends on its curve. The first may be the greater one.
struct EdgeRange {
  double t0, t1;
};

/// The stretch of the edge's curve between its vertices, in the direction of the edge: over
/// the seam of a closed curve if need be, and all the way round on a closed edge, unless it
/// has no length (`isPoint`). False for a closed edge on a curve that is open.
bool RangeBetweenVertices(const MDLEdge* edge, bool isPoint, EdgeRange& range);

/// How far the vertex is from the curve, however far that runs; 0 when there is none.
double GapTo(const MDLVertex* vertex, const MDLCurve& curve);
/// The gap allowed there.
double AllowedGap(const MDLVertex* vertex);

/// The edge has a curve but no length on it.
bool IsPoint(const MDLEdge* edge);
