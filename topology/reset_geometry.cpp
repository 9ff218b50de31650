#include "topology/reset_geometry.h"

namespace {

int FinishLoopsAlong(const MODENT_LIST& edges) {
  MODENT_LIST loops;
  for (int i = 0; i < edges.num_ents(); ++i) {
    MODENT_LIST coedges;
    MOD_EDGE(edges[i]).GetAllCoEdges(coedges);
    for (int j = 0; j < coedges.num_ents(); ++j) loops.add(MOD_COEDGE(coedges[j]).loop());
  }
  for (int i = 0; i < loops.num_ents(); ++i)
    if (!MOD_LOOP(loops[i]).Done()) return 0;
  return 1;
}

}  // namespace

int ResetGeometry(const MODENT_LIST& edges, const MODENT_LIST& vertices) {
  for (int i = 0; i < edges.num_ents(); ++i) {
    const MOD_EDGE edge(edges[i]);
    if (!MilSetGeometry::SetEdgeGeometry(edge, edge, edge.sense())) return 0;
  }
  for (int i = 0; i < vertices.num_ents(); ++i) {
    const MOD_VERTEX vertex(vertices[i]);
    if (!MilSetGeometry::SetVertexGeometry(vertex, vertex)) return 0;
  }
  return FinishLoopsAlong(edges);
}

void AddBorder(const MOD_FACE& face, MODENT_LIST& edges, MODENT_LIST& vertices) {
  MODENT_LIST own;
  face.all_edges(own);
  edges.add(own);
  own.clear();
  face.all_vertices(own);
  vertices.add(own);
}

void AddWithEnds(const MOD_EDGE& edge, MODENT_LIST& edges, MODENT_LIST& vertices) {
  if (!edge.is_live()) return;
  edges.add(edge);
  vertices.add(edge.start_vertex());
  vertices.add(edge.end_vertex());
}
