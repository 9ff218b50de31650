#include <memory>

#include "cfl/suppression/smart_suppressor.h"
#include "modeler/intersections/branch_through.h"

namespace {

/// The curve in which the faces beside an edge meet, the nearest one to the point; null without one.
MOD_CURVE IntersectNeighbours(const MOD_EDGE& edge, const FRPosition& near) {
  MOD_FACE a, b;
  edge.adjacent_faces(a, b);
  return BranchThrough(a.geometry(), b.geometry(), near, a.get_box() | b.get_box());
}

FRUnitVector TangentNear(const MOD_CURVE& curve, const FRPosition& near) {
  FRPosition closest;
  FRUnitVector tangent;
  double t = 0;
  if (curve.GetClosestPoint(near, closest) && curve.GetParam(closest, t)) curve.GetTangent(t, tangent);
  return tangent;
}

/// The edge runs so that the faces meet in the angle that the blend had.
bool ComputeBlendEdgeCurve(NewCurve& item) {
  item.curve = IntersectNeighbours(item.edge, item.near);
  if (item.curve.isNULL()) return false;
  FRPosition onCurve;
  item.curve.GetClosestPoint(item.near, onCurve);
  const MOD_COEDGE coedge = item.edge.coedge();
  const FRVector across = coedge.owner_face().normal(onCurve) * coedge.owner_face_partner().normal(onCurve);
  const double along = across % TangentNear(item.curve, onCurve) * (coedge.sense() ? 1 : -1);
  item.sense = (along > 0) == (item.angle == CflAngleType::Convex);
  return true;
}

/// The edge's curve beyond its ends: a new vertex may lie farther out than the old one.
MOD_CURVE WholeCurve(const MOD_EDGE& edge) {
  const MOD_CURVE curve = edge.geometry().copy();
  mil_modeler->SetMaxLimits(curve);
  return curve;
}

/// An edge beside an end keeps its curve where that passes through the new vertex.
bool ComputeNeighbourCurve(NewCurve& item, const FRPosition& vertex) {
  const MOD_CURVE former = WholeCurve(item.edge);
  item.sense = item.edge.sense();
  if (former.TestPointOnCurve(vertex, 0)) {
    item.curve = former;
    return true;
  }
  const FRPosition middle = item.edge.mid_pos();
  item.curve = IntersectNeighbours(item.edge, middle);
  if (item.curve.isNULL()) return false;
  if (TangentNear(former, middle) % TangentNear(item.curve, middle) < 0) item.sense = !item.sense;
  return true;
}

/// The first curve at the vertex, if none is given.
MOD_CURVE CurveFor(const NewPoint& item) {
  if (item.curve) return item.curve->curve;
  MODENT_LIST edges;
  item.vertex.all_edges(edges);
  for (const MOD_EDGE edge : edges)
    if (!edge.geometry().isNULL()) return WholeCurve(edge);
  return {};
}

MOD_EDGE EdgeFor(const NewPoint& item) {
  if (item.curve) return item.curve->edge;
  MODENT_LIST edges;
  item.vertex.all_edges(edges);
  return edges.num_ents() ? MOD_EDGE(edges[0]) : MOD_EDGE();
}

/// The face across the other edge of the loop at the vertex.
MOD_FACE NextFace(const MOD_EDGE& edge, const MOD_VERTEX& vertex) {
  const MOD_COEDGE coedge = edge.coedge();
  if (coedge.next() == coedge) return {};
  return (coedge.GetEndVertex() == vertex ? coedge.next() : coedge.previous()).owner_face_partner();
}

bool Place(NewPoint& item) {
  const MOD_CURVE curve = CurveFor(item);
  if (curve.isNULL()) return false;
  if (!item.lies_on_next_face) return curve.GetClosestPoint(item.near, item.point);
  const MOD_FACE face = NextFace(EdgeFor(item), item.vertex);
  if (face.isNULL()) return false;
  int count = 0;
  FRPosition* found = nullptr;
  MilIntersectors::IntersectSurfaceWithCurve(face.geometry(), curve, count, found);
  const std::unique_ptr<FRPosition[]> points(found);
  for (int i = 0; i < count; ++i)
    if (i == 0 || points[i].distance(item.near) < item.point.distance(item.near)) item.point = points[i];
  return count > 0;
}

bool ComputeEndRunGeometry(EndRunItem& item, BlendChain& blends) {
  if (item.blend) item.vertex.curve = &item.blend->edge;
  const auto addNeighbour = [&](const MOD_EDGE& edge) -> NewCurve& {
    item.neighbour_curves.push_back({edge, {}});
    blends.curves.push_back(&item.neighbour_curves.back());
    return item.neighbour_curves.back();
  };
  if (!item.ends_at_wall && !item.neighbours.empty()) {
    NewCurve& corner = addNeighbour(item.neighbours[0]);
    corner.curve = WholeCurve(corner.edge);
    corner.sense = corner.edge.sense();
    item.vertex.curve = &corner;
  }
  if (!Place(item.vertex)) return false;
  blends.points.push_back(&item.vertex);
  if (!item.ends_at_wall) return true;
  for (const MOD_EDGE& edge : item.neighbours)
    if (!ComputeNeighbourCurve(addNeighbour(edge), item.vertex.point)) return false;
  return true;
}

}  // namespace

bool ComputeNewGeometry(BlendChain& blends) {
  for (BlendFaceItem& item : blends.faces) {
    blends.curves.push_back(&item.edge);
    if (!ComputeBlendEdgeCurve(item.edge)) return false;
  }
  for (EndRunItem& item : blends.end_runs)
    if (!ComputeEndRunGeometry(item, blends)) return false;
  for (VertexBlendItem& item : blends.vertex_blends) {
    if (!item.blends.empty()) item.vertex.curve = &item.blends.front()->edge;
    if (!Place(item.vertex)) return false;
    blends.points.push_back(&item.vertex);
  }
  return true;
}
