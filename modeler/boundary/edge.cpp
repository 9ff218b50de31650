#include <Geom_Circle.hxx>
#include <gp_Circ.hxx>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/boundary/extremes.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"
#include "modeler/records/walk.h"

// ---- topology

MOD_COEDGE MOD_EDGE::coedge() const {
  const MDLEdge* edge = Live(*this);
  return MOD_COEDGE(edge && !edge->coedges.empty() ? edge->coedges.front() : nullptr);
}
int MOD_EDGE::GetAllCoEdges(MODENT_LIST& out) const {
  const MDLEdge* edge = Live(*this);
  if (!edge) return 0;
  for (MDLCoEdge* coedge : edge->coedges) out.add(MOD_COEDGE(coedge));
  return static_cast<int>(edge->coedges.size());
}
int MOD_EDGE::adjacent_faces(MOD_FACE& first, MOD_FACE& second) const {
  const MOD_COEDGE own = coedge();
  if (!own.data()) return 0;
  first = own.owner_face();
  second = own.owner_face_partner();
  return second.data() ? 2 : 1;
}
MOD_VERTEX MOD_EDGE::start_vertex() const {
  const MDLEdge* edge = Live(*this);
  return MOD_VERTEX(edge ? edge->start : nullptr);
}
MOD_VERTEX MOD_EDGE::end_vertex() const {
  const MDLEdge* edge = Live(*this);
  return MOD_VERTEX(edge ? edge->end : nullptr);
}
MOD_CURVE MOD_EDGE::geometry() const {
  const MDLEdge* edge = Live(*this);
  return MOD_CURVE(edge ? edge->curve.get() : nullptr);
}
int MOD_EDGE::sense() const {
  const MDLEdge* edge = Live(*this);
  return edge && edge->along;
}
int MOD_EDGE::IsNonManifold() const {
  const MDLEdge* edge = Live(*this);
  return edge && edge->coedges.size() > 2;
}

// ---- points

namespace {

FRPosition EndOf(const MDLEdge* edge, const MDLVertex* vertex, double t) {
  if (vertex && vertex->placed) return vertex->point;
  return edge->curve ? Guarded([&] { return PointAt(edge, t); }) : FRPosition();
}

}  // namespace

FRPosition MOD_EDGE::start_pos() const {
  const MDLEdge* edge = Live(*this);
  return edge ? EndOf(edge, edge->start, edge->t0) : FRPosition();
}
FRPosition MOD_EDGE::end_pos() const {
  const MDLEdge* edge = Live(*this);
  return edge ? EndOf(edge, edge->end, edge->t1) : FRPosition();
}
FRPosition MOD_EDGE::mid_pos() const {
  const MDLEdge* edge = Live(*this);
  return edge ? Guarded([&] { return PointAt(edge, (edge->t0 + edge->t1) / 2); }) : FRPosition();
}
int MOD_EDGE::end_points(FRPosition& start, FRPosition& end) const {
  if (!Live(*this)) return 0;
  start = start_pos();
  end = end_pos();
  return 1;
}
int MOD_EDGE::GetStartEndParamsPos(double& t0, double& t1, FRPosition* start, FRPosition* end) const {
  const MDLEdge* edge = Live(*this);
  if (!edge) return 0;
  t0 = edge->t0;
  t1 = edge->t1;
  if (start) *start = start_pos();
  if (end) *end = end_pos();
  return 1;
}
int MOD_EDGE::GetParamInfo(double t, FRPosition& point, FRUnitVector* tangent) const {
  const MDLEdge* edge = Live(*this);
  if (!edge || !edge->curve) return 0;
  FRUnitVector along;
  if (!geometry().eval_position(t, point, &along)) return 0;
  if (tangent) *tangent = edge->along ? along : -along;
  return 1;
}

int MOD_EDGE::getClosestPointOn(const FRPosition& p, FRPosition& q, double* t) const {
  const MDLEdge* edge = Live(*this);
  if (!edge) return 0;
  double at = 0;
  if (!edge->curve) {
    q = p.distance(start_pos()) <= p.distance(end_pos()) ? start_pos() : end_pos();
  } else {
    const double low = std::min(edge->t0, edge->t1), high = std::max(edge->t0, edge->t1);
    if (!Guarded([&] { return NearestWithin(*edge->curve, low, high, p, q, at); })) return 0;
  }
  if (t) *t = at;
  return 1;
}

int MOD_EDGE::is_on_edge(const FRPosition& p) const {
  const MDLEdge* edge = Live(*this);
  if (!edge) return 0;
  const double reach = std::max(FR_KERN_RESABS, edge->tolerance);
  FRBox box;
  FRPosition foot;
  return GetBox(box) && box.expand(reach) >> p && getClosestPointOn(p, foot) && POSEQ(p, foot, reach);
}

// ---- measures

double MOD_EDGE::length() const {
  const MDLEdge* edge = Live(*this);
  if (!edge) return 0.0;
  auto& length = FactsOf(edge).length;
  if (!length) length = edge->curve ? geometry().length(edge->t0, edge->t1) : start_pos().distance(end_pos());
  return *length;
}

namespace {

/// Of a whole circle, without looking for the places where it turns back.
std::optional<FRBox> BoxOfRing(const MDLEdge* edge) {
  const bool isWhole = edge->start == edge->end && std::fabs(edge->t1 - edge->t0) > FR_PI;
  if (!isWhole || !edge->curve || edge->curve->type != mil_curve_type::circle) return {};
  const gp_Circ circle = Handle(Geom_Circle)::DownCast(edge->curve->geom)->Circ();
  const gp_XYZ x = circle.XAxis().Direction().XYZ(), y = circle.YAxis().Direction().XYZ();
  const auto reach = [&](int axis) { return circle.Radius() * std::hypot(x.Coord(axis), y.Coord(axis)); };
  const FRVector half(reach(1), reach(2), reach(3));
  const FRPosition centre = FromOcct(circle.Location());
  return FRBox(centre - half, centre + half);
}

}  // namespace

int MOD_EDGE::GetBox(FRBox& box) const {
  const MDLEdge* edge = Live(*this);
  if (!edge) return 0;
  auto& own = FactsOf(edge).box;
  if (!own) own = BoxOfRing(edge);
  if (!own) {
    double low[3], high[3];
    const FRUnitVector axes[] = {FRXAxis, FRYAxis, FRZAxis};
    for (int i = 0; i < 3; ++i) {
      const Extremes extremes = Guarded([&] { return ExtremesOf(edge, axes[i]); });
      low[i] = (extremes.nearest - FRPosition()) % axes[i];
      high[i] = (extremes.farthest - FRPosition()) % axes[i];
    }
    own = FRBox(FRPosition(low), FRPosition(high));
  }
  box = *own;
  return 1;
}

// ---- kind

mil_curve_type MOD_EDGE::analytic_type() const {
  const MDLEdge* edge = Live(*this);
  const mil_curve_type type = edge && edge->curve ? edge->curve->type : mil_curve_type::general;
  return type == mil_curve_type::general ? mil_curve_type::notAnalytic : type;
}
int MOD_EDGE::GetSimplifiedCurveType(MILCurveType& type, int) const {
  const MDLEdge* edge = Live(*this);
  if (!edge || !edge->curve) return 0;
  type = edge->curve->type;
  return 1;
}
int MOD_EDGE::getAnalyticLineParams(FRPosition& point, FRUnitVector& dir) const {
  return geometry().getLineParams(point, dir);
}
int MOD_EDGE::getAnalyticCircleParams(FRPosition& centre, FRUnitVector& normal, double& radius) const {
  return geometry().getCircleParams(centre, normal, radius);
}
int MOD_EDGE::getAnalyticEllipseParams(FRPosition& centre, double& r1, FRUnitVector& axis1, double& r2,
                                       FRUnitVector& axis2) const {
  return geometry().getEllipseParams(centre, r1, axis1, r2, axis2);
}

// ---- beside the class

int AreConnected(const MOD_EDGE& a, const MOD_EDGE& b, FRPosition* meet) {
  const MDLEdge *first = Live(a), *second = Live(b);
  if (!first || !second) return 0;
  for (const MDLVertex* vertex : {first->start, first->end}) {
    if (!vertex || (vertex != second->start && vertex != second->end)) continue;
    if (meet) *meet = vertex->point;
    return 1;
  }
  return 0;
}

int CheckConnectivity(const MODENT_LIST& edges) {
  const int n = edges.num_ents();
  if (n == 0) return 0;
  const auto meet = [](const FRPosition& a, const FRPosition& b) { return POSEQ(a, b, FR_KERN_RESABS); };
  const MOD_EDGE first(edges[0]), last(edges[n - 1]);
  if (n == 1) return meet(first.start_pos(), first.end_pos());
  const auto freeEnd = [&](const MOD_EDGE& edge, const MOD_EDGE& neighbour) {
    const bool startMeets =
        meet(edge.start_pos(), neighbour.start_pos()) || meet(edge.start_pos(), neighbour.end_pos());
    return startMeets ? edge.end_pos() : edge.start_pos();
  };
  if (n == 2) {
    const bool same = meet(first.start_pos(), last.start_pos()) && meet(first.end_pos(), last.end_pos());
    return same || (meet(first.start_pos(), last.end_pos()) && meet(first.end_pos(), last.start_pos()));
  }
  return meet(freeEnd(first, MOD_EDGE(edges[1])), freeEnd(last, MOD_EDGE(edges[n - 2])));
}

// ---- vertices

FRPosition MOD_VERTEX::get_point() const {
  const MDLVertex* vertex = Live(*this);
  return vertex ? vertex->point : FRPosition();
}
int MOD_VERTEX::all_edges(MODENT_LIST& out) const {
  const MDLVertex* vertex = Live(*this);
  if (!vertex) return 0;
  for (MDLEdge* edge : vertex->edges) out.add(MOD_EDGE(edge));
  return static_cast<int>(vertex->edges.size());
}
int MOD_VERTEX::all_faces(MODENT_LIST& out) const {
  const MDLVertex* vertex = Live(*this);
  if (!vertex) return 0;
  Gather gather(out);
  for (const MDLEdge* edge : vertex->edges)
    for (const MDLCoEdge* coedge : edge->coedges) gather(coedge->loop->face);
  return gather.Count();
}
