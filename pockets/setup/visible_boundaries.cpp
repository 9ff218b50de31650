/*
 * Answers two questions about the groups of a reference sheet: which edge groups a set of edges
 * belongs to, found through the marks on them, and which boundaries run around a set of face
 * groups, found by merging their faces into one region.
 */
#include "pockets/pool/region_boundaries.h"
#include "pockets/setup/view.h"
#include "pockets/setup/visible_marks.h"

void CollectVisibleEdgeLists(const AFREntList<FREDGE>& edges, McPocketEdgeGroups& groups) {
  for (const FREDGE& edge : edges)
    if (McPocketVisibleEdgeGroup* group = VisibleEdgeGroup(edge)) groups.AddUnique(group);
}

void CollectBoundaryVisibleEdgeLists(const AFREntList<FRCOEDGE>& coedges, McPocketEdgeGroups& groups) {
  AFREntList<FREDGE> edges;
  for (const FRCOEDGE& coedge : coedges) edges.Append(MOD_COEDGE(coedge).edge());
  CollectVisibleEdgeLists(edges, groups);
}

void BuildRegionBoundaries(const McPocketFaceGroups& groups, AFRList<FRBoundary*>& others,
                           AFRList<FRBoundary*>& enclosing) {
  AFREntList<FRFACE> faces;
  MergeFaceLists(groups, faces);
  const FRRegion region(faces);
  // This list starts afresh, while the enclosing one only grows.
  others.Clear();
  for (const FRBoundary* loop : region.GetOuterLoops())
    if (loop) others.Append(new FRBoundary(*loop));
  // The chosen copy moves across, so no boundary stands in both lists.
  if (FRBoundary* chosen = EnclosingLoop(others)) {
    enclosing.Append(chosen);
    others.Remove(chosen);
  }
}
