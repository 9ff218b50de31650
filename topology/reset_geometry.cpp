/*
 * Takes edges and vertices through a renewal of their own geometry, edges before vertices, then
 * has the loops along those edges finished. The first step that fails ends the run with 0. The two
 * collecting functions fill the lists it takes.
 */
#include "topology/reset_geometry.h"

namespace {

int FinishLoopsAlong(const MODENT_LIST& edges) {
  MODENT_LIST loops;
  for (const MOD_EDGE edge : edges) {
    MODENT_LIST coedges;
    edge.GetAllCoEdges(coedges);
    // An edge between two faces leads to a loop in each, so both sides are finished.
    for (const MOD_COEDGE coedge : coedges) loops.add(coedge.loop());
  }
  for (MOD_LOOP loop : loops)
    if (!loop.Done()) return 0;
  return 1;
}

}  // namespace

int ResetGeometry(const MODENT_LIST& edges, const MODENT_LIST& vertices) {
  for (const MOD_EDGE edge : edges) {
    if (!MilSetGeometry::SetEdgeGeometry(edge, edge, edge.sense())) return 0;
  }
  for (const MOD_VERTEX vertex : vertices) {
    if (!MilSetGeometry::SetVertexGeometry(vertex, vertex)) return 0;
  }
  return FinishLoopsAlong(edges);
}

void AddBorder(const MOD_FACE& face, MODENT_LIST& edges, MODENT_LIST& vertices) {
  MODENT_LIST own;
  face.all_edges(own);
  edges.add(own);
  // Emptied so that the edges do not end up among the vertices.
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
