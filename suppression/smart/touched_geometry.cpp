/*
 * Gathers the edges and vertices that a run has touched for ResetGeometry: the borders of the
 * created faces before merging, and afterwards those of the faces that took one in, with the
 * merged and external edges.
 */
#include "suppression/reset_geometry.h"
#include "suppression/smart/steps.h"

int SetGeometryBeforeMerging(const FRSmartRun& run) {
  MODENT_LIST edges, vertices;
  for (const MOD_FACE face : run.createdFaces) AddBorder(face, edges, vertices);
  return ResetGeometry(edges, vertices);
}

int SetGeometryAfterMerging(const FRSmartRun& run) {
  MODENT_LIST edges, vertices;
  for (const MOD_VERTEX vertex : run.mergeVertices) vertices.add(vertex);
  for (const MOD_FACE face : run.mergeFaces) AddBorder(face, edges, vertices);
  for (const MOD_EDGE edge : run.mergeEdges) AddWithEnds(edge, edges, vertices);
  for (const MOD_EDGE edge : run.externalEdges) AddWithEnds(edge, edges, vertices);
  return ResetGeometry(edges, vertices);
}
