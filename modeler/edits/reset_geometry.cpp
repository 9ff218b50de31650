#include <gp_Mat.hxx>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/edits/edge_range.h"
#include "modeler/edits/edit.h"
#include "modeler/edits/joined_curve.h"
#include "modeler/geometry/geometry.h"
#include "modeler/intersections/branch_through.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// What is left to do when an edit has changed topology and surfaces: edges take the curves
// in which their faces now meet, vertices go where their edges now meet, and ranges end at
// the vertices. Callers run this over every edge near an edit and then over every vertex.
// Most of those have not changed and are only looked at.

namespace {

/// Files have edges and vertices that are off by more than they say. Nothing that an edit
/// displaces is off by so little, so such gaps stay if nothing better is at hand.
constexpr double kSloppy = FR_SPLINE_POS_TOL;

// ---- edges

/// Where the edge may come to lie between the faces that an edit has moved.
FRBox RegionAround(const MDLEdge* edge) {
  FRBox region;
  MOD_EDGE(const_cast<MDLEdge*>(edge)).GetBox(region);
  for (const MDLVertex* vertex : {edge->start, edge->end})
    if (vertex) region |= FRBox(vertex->point, vertex->point);
  return region.expand((region.high() - region.low()).len() / 2);
}

}  // namespace

bool TakeIntersection(MDLEdge* edge, bool verticesFollow) {
  if (edge->coedges.size() != 2) return false;
  const MDLFace *first = edge->coedges[0]->loop->face, *second = edge->coedges[1]->loop->face;
  if (!first->surface || !second->surface) return false;

  const FRPosition middle = MOD_EDGE(edge).mid_pos();
  const FRUnitVector way = TangentAt(edge->coedges[0], (edge->t0 + edge->t1) / 2);  // along the edge
  const MOD_CURVE curve =
      BranchThrough(MOD_SURFACE(first->surface.get()), MOD_SURFACE(second->surface.get()), middle, RegionAround(edge));
  FRUnitVector tangent;
  double t;
  if (!curve.GetParam(middle, t) || !curve.GetTangent(t, tangent)) return false;
  const bool along = tangent % (edge->coedges[0]->along ? way : -way) >= 0;
  const auto range = RangeOn(*curve.data(), along, edge, false);
  if (!range || (!verticesFollow && !range->fits)) return false;
  AttachCurve(edge, *curve.data(), along);
  SetRange(edge, *range);
  return true;
}

namespace {

void CutLimitsToRange(MDLEdge* edge) {
  const auto [low, high] = std::minmax(edge->t0, edge->t1);
  MDLCurve* curve = edge->curve.get();
  if (curve->low == low && curve->high == high) return;
  Touch(curve);
  curve->low = low;
  curve->high = high;
}

void Loosen(MDLEdge* edge, double gap) {
  if (gap <= std::max(edge->tolerance, FR_KERN_RESABS)) return;
  Touch(edge);
  edge->tolerance = gap;
}

bool EndAtVertices(MDLEdge* edge) {
  if (EndsAtVertices(edge)) return true;
  const auto range = RangeOn(*edge->curve, edge->along, edge, IsPoint(edge));
  if (range) SetRange(edge, *range);
  return range.has_value();
}

bool ResetEdge(MDLEdge* edge) {
  if (!edge->joined.empty()) JoinStretches(edge);
  if (edge->curve && !EndAtVertices(edge)) return false;
  if (!HasLength(edge)) return true;
  const double off = edge->curve ? OffFaces(edge) : HUGE_VAL;
  const bool fits = off <= std::max(MDLGeometryUtils::m_resolution, edge->tolerance);
  if (!fits && !TakeIntersection(edge, off > kSloppy) && off > kSloppy) return false;
  CutLimitsToRange(edge);
  Loosen(edge, OffFaces(edge));
  return true;
}

// ---- vertices

std::vector<MDLEdge*> EdgesWithLength(const MDLVertex* vertex) {
  std::vector<MDLEdge*> edges;
  for (MDLEdge* edge : vertex->edges)
    if (edge->curve && HasLength(edge)) edges.push_back(edge);
  return edges;
}

double OffCurves(const FRPosition& p, const std::vector<MDLEdge*>& edges) {
  double largest = 0;
  for (const MDLEdge* edge : edges) {
    double t;
    if (NearestParameter(*edge->curve, p, t)) largest = std::max(largest, PointAt(edge, t).distance(p));
  }
  return largest;
}

double OffEdges(const MDLVertex* vertex, const std::vector<MDLEdge*>& edges) {
  return std::all_of(edges.begin(), edges.end(), EndsAtVertices) ? 0 : OffCurves(vertex->point, edges);
}

}  // namespace

FRPosition NearestToAll(const std::vector<MDLEdge*>& edges, FRPosition p) {
  constexpr int kSteps = 50;
  for (int i = 0; i < kSteps; ++i) {
    // Each line pulls across its own direction. A slight hold on `p` leaves it where parallel lines don't pull.
    // All is counted from `p`: far from the origin that hold would drown in rounding.
    constexpr double kHold = 1e-9;
    gp_Mat pull(kHold, 0, 0, 0, kHold, 0, 0, 0, kHold);
    gp_XYZ sum(0, 0, 0);
    for (const MDLEdge* edge : edges) {
      double t;
      FRPosition foot;
      FRUnitVector tangent;
      const MOD_CURVE curve(edge->curve.get());
      if (!curve.GetParam(p, t) || !curve.eval_position(t, foot, &tangent)) continue;
      const gp_XYZ d(tangent.x(), tangent.y(), tangent.z());
      gp_Mat across(d * -d.X(), d * -d.Y(), d * -d.Z());
      for (int k : {1, 2, 3}) across(k, k) += 1;
      pull += across;
      sum += across * (ToPnt(foot).XYZ() - ToPnt(p).XYZ());
    }
    const gp_XYZ step = pull.Inverted() * sum;
    p = FromOcct(gp_Pnt(ToPnt(p).XYZ() + step));
    if (step.Modulus() < 1e-11) break;
  }
  return p;
}

namespace {

bool ResetVertex(MDLVertex* vertex) {
  const std::vector<MDLEdge*> edges = EdgesWithLength(vertex);
  if (edges.empty()) return true;
  double gap = OffEdges(vertex, edges);
  if (gap > AllowedGap(vertex)) {
    const bool onBorder = std::all_of(edges.begin(), edges.end(), [](auto* edge) { return edge->coedges.size() < 2; });
    const FRPosition corner = onBorder ? vertex->point : NearestToAll(edges, vertex->point);
    if (const double rest = OffCurves(corner, edges); rest <= AllowedGap(vertex)) {
      MilSetGeometry::SetVertexGeometry(MOD_VERTEX(vertex), corner);
      for (MDLEdge* edge : edges) CutLimitsToRange(edge);
      gap = rest;
    } else if (gap > kSloppy) {
      return false;
    }
  }
  if (gap > std::max(vertex->tolerance, FR_KERN_RESABS)) {
    Touch(vertex);
    vertex->tolerance = gap;
  }
  return true;
}

template <class Record, class Work>
int InScope(Record* record, const Work& work) {
  return Guarded([&] {
    EditScope edit(record->body);
    return work(record) ? edit.Keep() : 0;
  });
}

}  // namespace

int MilSetGeometry::SetEdgeGeometry(const MOD_EDGE& e, const MOD_EDGE& same, int sense) {
  MDLEdge* edge = Live(e);
  if (!edge) return 1;
  if (e != same) return SetEdgeGeometry(e, same.geometry(), sense);
  if (edge->fitsWithin && *edge->fitsWithin <= MDLGeometryUtils::m_resolution) return 1;
  if (!InScope(edge, ResetEdge)) return 0;
  edge->fitsWithin = MDLGeometryUtils::m_resolution;
  return 1;
}

int MilSetGeometry::SetVertexGeometry(const MOD_VERTEX& v, const MOD_VERTEX& same) {
  MDLVertex* vertex = Live(v);
  if (!vertex) return 1;
  if (v == same) return InScope(vertex, ResetVertex);
  return Live(same) ? SetVertexGeometry(v, same.get_point()) : 0;
}
