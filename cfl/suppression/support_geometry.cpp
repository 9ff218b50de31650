/*
 * Puts the geometry for a body without its blends in place, step by step, on the supports, edges
 * and vertices listed in a BlendChain. The new points and curves come from ComputeNewGeometry and
 * are set by ApplyNewGeometry; only then can edges that shrank to nothing be found, the touched
 * geometry be set anew and the vertices be checked. A step that fails stops at once and takes back
 * nothing it has changed.
 */
#include <unordered_map>

#include "cfl/suppression/smart_suppressor.h"

bool ExtendSupportSurfaces(const BlendChain& blends, const FRBox& box) {
  FRBox reach = box;
  reach.expand(FR_RESABS);
  for (const MOD_FACE face : blends.support_faces) {
    MOD_SURFACE extended;
    mil_modeler->CreateExtendedSurface(face.body(), face.geometry(), reach, extended);
    // Getting no larger surface is no failure: the face keeps the one it has.
    if (extended.isNULL() || extended == face.geometry()) continue;
    if (!MilSetGeometry::SetFaceGeometry(face, extended, face.sense())) return false;
  }
  return true;
}

namespace {

/// Null where the curve is no line or circle.
MOD_CURVE ExactCurve(const MOD_EDGE& edge, int& sense) {
  MILCurveType type = MILCurveType::notAnalytic;
  if (!edge.GetSimplifiedCurveType(type, 0)) return {};
  if (type == MILCurveType::line) {
    // The segment is built from start to end, so it runs with the edge whatever the sense was
    // before.
    sense = 1;
    return mil_modeler->CreateLineSegment(edge.start_pos(), edge.end_pos(), 0);
  }
  FRPosition centre;
  FRUnitVector axis;
  double radius = 0;
  if (type != MILCurveType::circle || !edge.GetSimplifiedCircleParams(centre, axis, radius)) return {};
  const MOD_CURVE circle = mil_modeler->CreateCircle(centre, axis, radius, edge.start_pos());
  const FRPosition middle = edge.mid_pos();
  FRUnitVector before, after;
  double t = 0;
  edge.geometry().GetParam(middle, t);
  edge.geometry().GetTangent(t, before);
  circle.GetParam(middle, t);
  circle.GetTangent(t, after);
  // The new circle may run against the old curve. With tangents (1,0,0) and (-1,0,0) at the middle
  // the product is -1, and a sense of 1 becomes 0.
  if (before % after < 0) sense = !sense;
  return circle;
}

}  // namespace

bool MakeSupportEdgesExact(const BlendChain& blends) {
  AFREntList<FREDGE> done;
  for (const MOD_COEDGE coedge : blends.support_coedges) {
    const MOD_EDGE edge = coedge.edge();
    MILCurveType type = MILCurveType::notAnalytic;
    edge.geometry().GetType(type);
    if (type != MILCurveType::notAnalytic || done.Contains(edge)) continue;
    int sense = edge.sense();
    const MOD_CURVE curve = ExactCurve(edge, sense);
    if (curve.isNULL()) continue;
    done.Append(edge);
    if (!MilSetGeometry::SetEdgeGeometry(edge, curve, sense)) return false;
  }
  return true;
}

/// Vertices first, as the edges take their ranges from them.
bool ApplyNewGeometry(const BlendChain& blends) {
  for (const NewPoint* item : blends.points)
    if (!MilSetGeometry::SetVertexGeometry(item->vertex, item->point)) return false;
  for (const NewCurve* item : blends.curves)
    if (!MilSetGeometry::SetEdgeGeometry(item->edge, item->curve, item->sense)) return false;
  return true;
}

bool RemoveZeroLengthEdges(BlendChain& blends) {
  std::unordered_map<const MDLEntity*, NewPoint*> placed;
  for (NewPoint* item : blends.points) placed[item->vertex.entity().data()] = item;
  for (NewCurve* item : blends.curves) {
    const MOD_EDGE edge = item->edge;
    const MOD_VERTEX start = edge.start_vertex(), end = edge.end_vertex();
    // An edge that is a loop by itself has one vertex for both ends, so equal points there don't
    // mean zero length.
    if (edge.coedge().next() == edge.coedge() || !(start.get_point() == end.get_point())) continue;
    const bool endGoes = placed.count(end.entity().data()) != 0;
    const MOD_VERTEX& gone = endGoes ? end : start;
    const auto atGone = placed.find(gone.entity().data());
    if (atGone == placed.end()) continue;
    // The item now names the vertex that stays, so that CheckNewVertices reads one that still
    // exists.
    atGone->second->vertex = endGoes ? start : end;
    if (!MilEulerOperators::DeleteEdgeMergeVertices(edge, gone)) return false;
    // A blend face's item shares its NewCurve with this list, so RefreshTouchedGeometry finds the
    // null edge there and passes over it.
    item->edge = MOD_EDGE();
  }
  return true;
}

bool RefreshTouchedGeometry(const BlendChain& blends) {
  MODENT_LIST edges, vertices;
  const auto add = [&](const MOD_EDGE& edge) {
    if (edge.isNULL()) return;
    edges.add(edge);
    for (const MOD_VERTEX& vertex : {edge.start_vertex(), edge.end_vertex()})
      if (!vertex.isNULL()) vertices.add(vertex);
  };
  for (const BlendFaceItem& item : blends.faces) add(item.edge.edge);
  for (const MOD_COEDGE coedge : blends.support_coedges)
    if (!coedge.isNULL()) add(coedge.edge());
  for (int i = 0; i < edges.num_ents(); ++i) {
    const MOD_EDGE edge(edges[i]);
    if (!MilSetGeometry::SetEdgeGeometry(edge, edge, edge.sense())) return false;
  }
  for (int i = 0; i < vertices.num_ents(); ++i)
    if (!MilSetGeometry::SetVertexGeometry(MOD_VERTEX(vertices[i]), MOD_VERTEX(vertices[i]))) return false;
  for (const MOD_FACE face : blends.support_faces) {
    MODENT_LIST loops;
    face.all_loops(loops);
    for (int i = 0; i < loops.num_ents(); ++i) MOD_LOOP(loops[i]).Done();
  }
  return true;
}

bool CheckNewVertices(const BlendChain& blends) {
  for (const NewPoint* item : blends.points) {
    MODENT_LIST edges;
    // All edges at the vertex are tested, so one that kept its old curve fails the check if the
    // new point lies off it.
    item->vertex.all_edges(edges);
    for (int i = 0; i < edges.num_ents(); ++i)
      if (!MOD_EDGE(edges[i]).geometry().TestPointOnCurve(item->vertex.get_point(), 0)) return false;
  }
  return true;
}
