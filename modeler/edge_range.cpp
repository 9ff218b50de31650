#include "modeler/edge_range.h"

#include "modeler/geometry.h"
#include "modeler/occt_values.h"

namespace {

bool IsPlaced(const MDLVertex* vertex) {
  return vertex && vertex->placed;
}

double ParameterOf(const MDLVertex* vertex, const MDLCurve& curve) {
  double t = curve.low;
  NearestParameter(curve, vertex->point, t);
  return t;
}

}  // namespace

bool IsPoint(const MDLEdge* edge) {
  return edge->curve && edge->t0 == edge->t1;
}

double GapTo(const MDLVertex* vertex, const MDLCurve& curve) {
  return FromOcct(curve.geom->Value(ParameterOf(vertex, curve))).distance(vertex->point);
}

double AllowedGap(const MDLVertex* vertex) {
  return std::max(MDLGeometryUtils::m_resolution, vertex->tolerance);
}

bool RangeBetweenVertices(const MDLEdge* edge, bool isPoint, EdgeRange& range) {
  const MDLCurve& curve = *edge->curve;
  const double period = Period(curve.geom), turn = edge->along ? period : -period;
  const MDLVertex *start = edge->start, *end = edge->end;
  if (start == end) {
    if (!period && !isPoint) return false;
    const double t = IsPlaced(start) ? ParameterOf(start, curve) : edge->along ? curve.low : curve.high;
    range = {t, isPoint ? t : t + turn};
    return true;
  }
  // A vertex without a point waits for it, beside the other one.
  if (!IsPlaced(start) && !IsPlaced(end)) {
    range = {edge->t0, edge->t0};
    return true;
  }
  range.t0 = ParameterOf(IsPlaced(start) ? start : end, curve);
  range.t1 = range.t0;
  if (!IsPlaced(start) || !IsPlaced(end) || start->point == end->point) return true;
  range.t1 = ParameterOf(end, curve);
  if (period) range.t1 = IntoPeriod(range.t1, edge->along ? range.t0 : range.t0 - period, period);
  return true;
}
