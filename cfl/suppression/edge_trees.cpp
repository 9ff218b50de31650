/*
 * Keeps the edge records of suppressed features in line with the body. KnownTreeEdges is taken
 * before a change, and RefreshEdgeTrees after it passes over those edges, drops records whose edge
 * is gone and moves the point of those whose edge got shorter. AddTreeEdge makes the record for a
 * new edge.
 */
#include "cfl/suppression/edge_trees.h"

namespace {

/// Calls `visit` with each record of the suppressed features.
template <class Visit>
void ForEachRecord(const AFRList<CflChain*>& chains, const Visit& visit) {
  for (const CflChain* chain : chains) {
    if (!chain) continue;
    for (CflFeature* feature : chain->GetFeatures()) {
      if (!feature || !feature->IsSuppressed()) continue;
      for (CflEdgeFeature* record : feature->GetTreeData()->GetEdgeFeatures())
        if (record) visit(*feature->GetTreeData(), *record);
    }
  }
}

/// Which of its two faces an edge takes first: that on the feature's first side.
int SideOf(const CflFeatureData& data, const MOD_COEDGE& coedge) {
  const MOD_FACE own = coedge.owner_face(), across = coedge.owner_face_partner();
  if (data.GetSpringFaces1().Contains(own)) return 1;
  // Gives 0 if the own face is on the second side or the face across is on the first, and
  // otherwise 1, also when neither face is known.
  return !data.GetSpringFaces2().Contains(own) && !data.GetSpringFaces1().Contains(across);
}

}  // namespace

AFREntList<FREDGE> KnownTreeEdges(const AFRList<CflChain*>& chains) {
  AFREntList<FREDGE> edges;
  ForEachRecord(chains, [&](CflTreeData&, const CflEdgeFeature& record) { edges.AddUnique(record.GetEdge()); });
  return edges;
}

AFREntList<FREDGE> RefreshEdgeTrees(const MOD_BODY& body, const AFRList<CflChain*>& chains,
                                    const AFREntList<FREDGE>& known) {
  AFREntList<FREDGE> gone;
  ForEachRecord(chains, [&](CflTreeData& tree, CflEdgeFeature& record) {
    const MOD_EDGE edge(record.GetEdge());
    if (known.Contains(edge)) return;
    // The null test comes first, as a null edge has no coedge to ask for its body.
    if (edge.isNULL() || !(edge.coedge().owner_face().body() == body)) {
      gone.AddUnique(edge);
      tree.RemoveEdge(edge);
    } else if (record.GetLength() > edge.length()) {
      // The old point may lie on the part that was cut off. A record of length 10 on an edge of 6
      // gets the new middle, while on an edge of 12 its point stays.
      double middle[3];
      edge.mid_pos().get(middle);
      record.SetPoint(middle);
    }
  });
  return gone;
}

void AddTreeEdge(CflFeature& feature, const MOD_EDGE& edge) {
  auto* const record = new CflEdgeFeature(edge, SideOf(*feature.GetFeatureData(), edge.coedge()));
  record->SetPrimarySupport(feature.GetFeatureData()->GetPrimarySupport());
  feature.GetTreeData()->AddEdgeFeature(record);
}
