#include "suppression/smart/coincidence.h"
#include "suppression/smart/steps.h"

namespace {

/// The hole's coedge that now ends at the vertex: openings before this one may have moved it on.
MOD_COEDGE HoleCoedgeAt(const MOD_VERTEX& vertex, MOD_COEDGE from) {
  for (int left = from.loop().num_coedges(); left >= 0; --left) {
    if (from.GetEndVertex() == vertex) return from;
    from = from.next();
  }
  return {};
}

bool IsPoint(const MOD_FACE& face) {
  MODENT_LIST edges;
  face.all_edges(edges);
  for (int i = 0; i < edges.num_ents(); ++i)
    if (!HasCoincidentEnds(MOD_EDGE(edges[i]))) return false;
  return true;
}

/// The face on the hole's side of an opened edge.
MOD_FACE FaceBehind(const FRDegenerateVertex& degenerate) {
  MOD_FACE first, second;
  degenerate.openedEdge.adjacent_faces(first, second);
  const MOD_FACE outside = degenerate.externalCoedge.owner_face();
  if (outside == first) return second;
  return outside == second ? first : MOD_FACE();
}

}  // namespace

int SplitDegeneracies(FRLoopHole& hole) {
  for (FRDegenerateVertex& degenerate : hole.degenerateVertices) {
    const MOD_VERTEX vertex = degenerate.externalCoedge.GetEndVertex();
    const MOD_COEDGE rim = HoleCoedgeAt(vertex, degenerate.holeCoedge);
    MOD_VERTEX opened;
    if (rim.isNULL() ||
        !MilEulerOperators::OpenVertexIntoEdge(vertex, degenerate.externalCoedge, rim, degenerate.openedEdge, opened))
      return 0;
  }
  return 1;
}

int MakeDegeneracies(FRSmartRun& run, FRLoopHole& hole) {
  for (const FRDegenerateVertex& degenerate : hole.degenerateVertices) {
    const MOD_FACE behind = FaceBehind(degenerate);
    if (behind.isNULL()) return 0;
    if (!IsPoint(behind)) continue;
    run.createdFaces.Remove(behind);
    if (!MilEulerOperators::DeleteEdgeMergeFaces(degenerate.openedEdge, behind)) return 0;
  }
  for (const MOD_EDGE zero : hole.zeroEdges) {
    if (!zero.is_live()) continue;
    run.mergeEdges.Remove(zero);
    if (!MilEulerOperators::DeleteEdgeMergeVertices(zero, zero.end_vertex())) return 0;
  }
  return 1;
}
