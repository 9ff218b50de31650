#include "modeler/booleans/narrow_face.h"

namespace {

constexpr double kNarrow = 100 * FR_RESABS;

/// The longest edge to another face; null when there is none.
MOD_EDGE LongestEdgeToNeighbour(const MOD_FACE& face) {
  MODENT_LIST edges;
  face.all_edges(edges);
  MOD_EDGE longest;
  for (const MOD_EDGE edge : edges) {
    MOD_FACE first, second;
    edge.adjacent_faces(first, second);
    const bool leadsOut = !first.isNULL() && !second.isNULL() && first != second;
    if (leadsOut && (longest.isNULL() || edge.length() > longest.length())) longest = edge;
  }
  return longest;
}

}  // namespace

bool IsNarrow(const MOD_FACE& face) {
  MODENT_LIST edges;
  face.all_edges(edges);
  double border = 0;
  for (const MOD_EDGE edge : edges) border += edge.length();
  return 2 * face.area(FR_RESANG) < kNarrow * border;
}

void MergeNarrowFaces(const MODENT_LIST& faces) {
  for (const MOD_FACE face : faces) {
    if (!IsNarrow(face)) continue;
    const MOD_EDGE edge = LongestEdgeToNeighbour(face);
    if (!edge.isNULL()) MilEulerOperators::DeleteEdgeMergeFaces(edge, face);
  }
}
