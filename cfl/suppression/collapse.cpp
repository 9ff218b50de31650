#include "cfl/suppression/smart_suppressor.h"

// Only topology changes here. What takes the place of a blend keeps a point that tells where it was.

namespace {

bool IsAlone(const MOD_COEDGE& coedge) {
  return coedge.next() == coedge;
}

/// One edge after the other goes, until the last closes on itself and goes with the face.
bool Collapse(VertexBlendItem& item) {
  for (const MOD_COEDGE& coedge : item.coedges) {
    const MOD_EDGE edge = coedge.edge();
    if (!IsAlone(coedge)) {
      if (!MilEulerOperators::DeleteEdgeMergeVertices(edge, edge.end_vertex())) return false;
      continue;
    }
    const MOD_VERTEX left = edge.start_vertex();
    if (!MilEulerOperators::DeleteEdgeMergeFaces(edge, coedge.owner_face())) return false;
    item.vertex.vertex = left;
    item.vertex.near = left.get_point();
    item.is_collapsed = true;
    return true;
  }
  return false;
}

bool Collapse(EndRunItem& item) {
  MOD_VERTEX left;
  for (const MOD_EDGE& edge : item.edges) {
    left = edge.start_vertex();
    if (!MilEulerOperators::DeleteEdgeMergeVertices(edge, edge.end_vertex())) return false;
  }
  item.vertex.vertex = left;
  item.vertex.near = item.middle;
  item.vertex.lies_on_next_face = !item.neighbours.empty() || item.ends_at_wall;
  item.is_collapsed = true;
  return true;
}

/// The edges of one side become one. A side that runs all round, in one edge or several, ends as a ring
/// without a vertex.
bool MergeSideEdges(const std::vector<MOD_COEDGE>& side) {
  if (side.empty()) return true;
  for (std::size_t i = 0; i + 1 < side.size(); ++i)
    if (side[i].next() == side[i + 1] &&
        !MilEulerOperators::DeleteVertexMergeEdges(side[i].GetEndVertex(), side[i + 1].edge()))
      return false;
  const MOD_COEDGE& last = side.back();
  if (!last.is_live()) return false;  // it went with a blend that leans on this one
  const MOD_EDGE edge = last.edge();
  return !IsAlone(last) || edge.start_vertex().isNULL() ||
         MilEulerOperators::DeleteVertexMergeEdges(edge.start_vertex(), edge);
}

bool Collapse(BlendFaceItem& item) {
  if (!MergeSideEdges(item.sides[0]) || !MergeSideEdges(item.sides[1])) return false;
  const MOD_FACE face(item.feature->GetFeatureData()->GetFace());
  item.edge.edge = face.loop().start().edge();
  item.edge.near = item.middle;
  item.edge.angle = item.angle;
  item.is_collapsed = MilEulerOperators::DeleteFaceUnslit(face, item.edge.edge) != 0;
  return item.is_collapsed;
}

template <class Items>
bool CollapseAll(Items& items) {
  for (auto& item : items)
    if (!Collapse(item)) return false;
  return true;
}

}  // namespace

bool CollapseBlendFaces(BlendChain& blends) {
  if (!CollapseAll(blends.vertex_blends)) return false;
  for (const CornerItem& corner : blends.corners) {
    MOD_EDGE edge;
    MOD_VERTEX vertex;
    if (!MilEulerOperators::OpenVertexIntoEdge(corner.vertex, corner.from, corner.to, edge, vertex)) return false;
  }
  return CollapseAll(blends.end_runs) && CollapseAll(blends.faces);
}
