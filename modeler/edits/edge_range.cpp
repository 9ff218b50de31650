#include "modeler/edits/edge_range.h"

#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

bool IsPlaced(const MDLVertex* vertex) {
  return vertex && vertex->placed;
}

struct Foot {
  double t, gap;
};
Foot FootOf(const MDLVertex* vertex, const MDLCurve& curve) {
  double t = curve.low;
  NearestParameter(curve, vertex->point, t);
  return {t, FromOcct(curve.geom->Value(t)).distance(vertex->point)};
}

}  // namespace

double GapTo(const MDLCurve& curve, const MDLVertex* vertex) {
  return FootOf(vertex, curve).gap;
}

double AllowedGap(const MDLVertex* vertex) {
  return std::max(MDLGeometryUtils::m_resolution, vertex->tolerance);
}

bool IsPoint(const MDLEdge* edge) {
  return edge->curve && edge->t0 == edge->t1;
}

bool HasLength(MDLEdge* edge) {
  return MOD_EDGE(edge).length() > FR_KERN_RESABS;
}

std::optional<EdgeRange> RangeOn(const MDLCurve& curve, bool along, const MDLEdge* edge, bool isPoint) {
  const double period = Period(curve.geom);
  const MDLVertex* ends[] = {edge->start, edge->end};
  const bool isClosed = ends[0] == ends[1];
  if (isClosed && !isPoint && !period) return {};

  EdgeRange range{along ? curve.low : curve.high, 0, true};
  double* const parameters[] = {&range.t0, &range.t1};
  for (int i : {0, 1}) {
    if (!IsPlaced(ends[i])) continue;
    const Foot foot = FootOf(ends[i], curve);
    *parameters[i] = foot.t;
    range.fits = range.fits && foot.gap <= AllowedGap(ends[i]);
  }
  if (isClosed) {
    range.t1 = range.t0 + (isPoint ? 0 : along ? period : -period);
  } else if (!IsPlaced(ends[0])) {  // waits for its point beside the other one
    range.t0 = IsPlaced(ends[1]) ? range.t1 : range.t0;
    range.t1 = range.t0;
  } else if (!IsPlaced(ends[1]) || ends[0]->point == ends[1]->point) {
    range.t1 = range.t0;
  } else if (period) {
    range.t1 = IntoPeriod(range.t1, along ? range.t0 : range.t0 - period, period);
  }
  // In the first turn, as everywhere: Open CASCADE takes other ranges for faults.
  const double low = std::min(range.t0, range.t1), shift = IntoPeriod(low, curve.geom->FirstParameter(), period) - low;
  return EdgeRange{range.t0 + shift, range.t1 + shift, range.fits};
}

bool EndsAtVertices(const MDLEdge* edge) {
  const double period = Period(edge->curve->geom), turn = edge->along ? period : -period;
  if (edge->start == edge->end && edge->t1 - edge->t0 != turn) return false;
  if (period && (edge->t1 - edge->t0) * turn < 0) return false;
  const auto isAt = [&](const MDLVertex* vertex, double t) {
    if (!IsPlaced(vertex)) return !vertex;
    const double gap = FromOcct(edge->curve->geom->Value(t)).distance(vertex->point);
    return gap <= std::max(FR_KERN_RESABS, vertex->tolerance);
  };
  return isAt(edge->start, edge->t0) && isAt(edge->end, edge->t1);
}

void SetRange(MDLEdge* edge, const EdgeRange& range) {
  if (edge->t0 == range.t0 && edge->t1 == range.t1) return;
  const auto [low, high] = std::minmax(edge->t0, edge->t1);
  Touch(edge);
  if (std::min(range.t0, range.t1) < low || std::max(range.t0, range.t1) > high) DropParameterCurves(edge);
  edge->t0 = range.t0;
  edge->t1 = range.t1;
}

void SetGeometry(MDLEdge* edge, const Handle(Geom_Curve) & curve, double start, double end) {
  bool changed;
  CurveState exact = ExactCurve(curve, start, end, changed);
  const double low = std::min(start, end);
  const double shift = IntoPeriod(low, exact.geom->FirstParameter(), Period(exact.geom)) - low;
  exact.low = low + shift;
  exact.high = std::max(start, end) + shift;
  AttachCurve(edge, exact, start <= end);
  edge->t0 = start + shift;
  edge->t1 = end + shift;
}
