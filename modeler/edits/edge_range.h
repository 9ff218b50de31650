#pragma once

#include <optional>

#include "modeler/records/records.h"

/// Where an edge starts and ends on a curve. The first may be the greater one.
struct EdgeRange {
  double t0, t1;
  bool fits;  // the vertices are as near to the curve as they have to be
};

/// The stretch of the curve between the edge's vertices, run through in the direction that
/// `along` tells: over the seam of a closed curve if need be, and all the way round on a
/// closed edge, unless it is to have no length. Null for a closed edge on an open curve.
std::optional<EdgeRange> RangeOn(const MDLCurve& curve, bool along, const MDLEdge* edge, bool isPoint);

/// The edge's range already is that, within the tolerance of its vertices.
bool EndsAtVertices(const MDLEdge* edge);

/// Makes it the edge's range.
void SetRange(MDLEdge* edge, const EdgeRange& range);

/// The edge has a curve but no length on it.
bool IsPoint(const MDLEdge* edge);

bool HasLength(MDLEdge* edge);

/// How far the vertex is from the curve, however far that runs, and may be.
double GapTo(const MDLCurve& curve, const MDLVertex* vertex);
double AllowedGap(const MDLVertex* vertex);

/// Puts the curve on the edge in which its two faces meet: of several the one nearest to
/// where the edge was, in the direction that it had. Where vertices won't follow, it has to
/// pass them.
bool TakeIntersection(MDLEdge* edge, bool verticesFollow);

/// The point nearest to all the curves, from `p` on: again and again that of their tangents.
FRPosition NearestToAll(const std::vector<MDLEdge*>& edges, FRPosition p);

/// The stretch of the curve from `start` to `end`, in its exact form, as the edge's geometry.
void SetGeometry(MDLEdge* edge, const Handle(Geom_Curve) & curve, double start, double end);
