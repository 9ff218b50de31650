#include "modeler/boundary/coedge_samples.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/guarded.h"

// Callers finish every loop of a body after each edit, although few have changed. So a loop
// remembers how well it closes until something on it is touched.

namespace {

/// How far an edge ends from its vertex, beyond what both allow.
double GapAt(const MDLEdge* edge, const MDLVertex* vertex, double t) {
  if (!edge->curve || !vertex) return 0;
  return PointAt(edge, t).distance(vertex->point) - vertex->tolerance - edge->tolerance;
}

/// The widest gap between consecutive coedges; infinite when they don't share vertices.
double WidestGap(const MDLLoop* loop) {
  double widest = 0;
  for (const MDLCoEdge* coedge : Ring(loop->start)) {
    if (EndOf(coedge) != StartOf(coedge->next)) return HUGE_VAL;
    widest = std::max({widest, GapAt(coedge->edge, StartOf(coedge), StartParameter(coedge)),
                       GapAt(coedge->edge, EndOf(coedge), EndParameter(coedge))});
  }
  return widest;
}

}  // namespace

int MOD_LOOP::Done() {
  const MDLLoop* loop = Live(*this);
  if (!loop || !loop->start) return 0;
  if (!FactsOf(loop->face).windowChosen) {
    ChooseWindow(loop->face);
    FactsOf(loop->face).windowChosen = true;
  }
  if (!loop->facts.gap) loop->facts.gap = Guarded([&] { return WidestGap(loop); }, HUGE_VAL);
  return *loop->facts.gap <= MDLGeometryUtils::m_resolution;
}
