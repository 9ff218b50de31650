#include "modeler/transfer/edge_shapes.h"

#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <algorithm>
#include <cmath>

#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr double kSliver = 1e-3;  // an edge shorter than this isn't made on purpose

TopoDS_Vertex MakeVertex(const gp_Pnt& point, double tolerance) {
  TopoDS_Vertex vertex;
  BRep_Builder().MakeVertex(vertex, point, std::max(tolerance, FR_KERN_RESABS / 10));
  return vertex;
}

/// Edits leave vertices within the resolution of the curves that end there, not right on them.
void ReachCurve(const TopoDS_Vertex& vertex, const gp_Pnt& end, double tolerance) {
  const double gap = BRep_Tool::Pnt(vertex).Distance(end);
  BRep_Builder().UpdateVertex(vertex, std::max(tolerance, 1.01 * gap));
}

}  // namespace

void EdgeShapes::Add(const MDLEdge* edge, bool movable) {
  m_edges.emplace(edge, Entry{movable,
                              std::max(edge->tolerance, FR_KERN_RESABS / 10),
                              {std::min(edge->t0, edge->t1), std::max(edge->t0, edge->t1)},
                              {}});
}

EdgeShapes::Cost EdgeShapes::CostAt(const MDLEdge* edge, double t) const {
  const Entry& entry = m_edges.at(edge);
  if (entry.movable) return Cost::none;
  const gp_Pnt p = edge->curve->geom->Value(t);
  double gap = HUGE_VAL;
  for (const double stop : entry.stops) gap = std::min(gap, edge->curve->geom->Value(stop).Distance(p));
  return gap < entry.tolerance + FR_KERN_RESABS ? Cost::none : gap < kSliver ? Cost::sliver : Cost::piece;
}

void EdgeShapes::SplitAt(const MDLEdge* edge, double t) {
  Entry& entry = m_edges.at(edge);
  if (entry.movable) {
    entry.movable = false;
    const double first = entry.stops.front(), period = Period(edge->curve->geom);
    t = std::max(first, IntoPeriod(t + FR_RESNOR, first, period) - FR_RESNOR);  // the end is the start
    entry.stops = {t, t + period};
  } else if (CostAt(edge, t) != Cost::none) {
    t = IntoPeriod(t, entry.stops.front(), Period(edge->curve->geom));  // a moved edge starts elsewhere
    entry.stops.insert(std::upper_bound(entry.stops.begin(), entry.stops.end(), t), t);
  }
}

void EdgeShapes::Loosen(const MDLEdge* edge, double tolerance) {
  double& own = m_edges.at(edge).tolerance;
  own = std::max(own, tolerance);
}

TopoDS_Vertex EdgeShapes::VertexOf(const MDLVertex* vertex) {
  TopoDS_Vertex& shape = m_vertices[vertex];
  if (shape.IsNull()) shape = MakeVertex(ToPnt(vertex->point), vertex->tolerance);
  return shape;
}

const std::vector<EdgeShapes::Piece>& EdgeShapes::PiecesOf(const MDLEdge* edge) {
  Entry& entry = m_edges.at(edge);
  if (!entry.pieces.empty()) return entry.pieces;
  const Handle(Geom_Curve)& curve = edge->curve->geom;
  const MDLVertex* ends[] = {edge->along ? edge->start : edge->end, edge->along ? edge->end : edge->start};
  const bool moved = entry.stops.front() != std::min(edge->t0, edge->t1);

  std::vector<TopoDS_Vertex> vertices;
  for (const double t : entry.stops) vertices.push_back(MakeVertex(curve->Value(t), entry.tolerance));
  if (ends[0] == ends[1]) vertices.back() = vertices.front();
  if (ends[0] && !moved) vertices.front() = VertexOf(ends[0]);
  if (ends[1] && !moved) vertices.back() = VertexOf(ends[1]);
  if (ends[0] && moved) m_vertices[ends[0]] = vertices.front();

  BRep_Builder builder;
  for (std::size_t i = 1; i < vertices.size(); ++i) {
    TopoDS_Edge piece;
    builder.MakeEdge(piece, curve, entry.tolerance);
    for (const std::size_t end : {i - 1, i}) ReachCurve(vertices[end], curve->Value(entry.stops[end]), entry.tolerance);
    builder.Add(piece, vertices[i - 1].Oriented(TopAbs_FORWARD));
    builder.Add(piece, vertices[i].Oriented(TopAbs_REVERSED));
    builder.Range(piece, entry.stops[i - 1], entry.stops[i]);
    entry.pieces.push_back({piece, entry.stops[i - 1], entry.stops[i]});
  }
  return entry.pieces;
}
