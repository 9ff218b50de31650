/*
 * Describes faces by the sorted middles of their edges and of the edges of the faces next to them,
 * so that a layout is found again by position and not by entity.
 */
#include "cfl/suppression/refused_removals.h"

#include <algorithm>

RefusedRemovals::Layout RefusedRemovals::LayoutOf(const AFREntList<FRFACE>& faces) {
  MODENT_LIST own, around;
  const auto addEdges = [](const MOD_FACE& face, MODENT_LIST& edges) {
    MODENT_LIST ofFace;
    face.all_edges(ofFace);
    edges.add(ofFace);
  };
  for (const MOD_FACE face : faces) {
    addEdges(face, own);
    MODENT_LIST neighbours;
    face.get_adjacent_faces(neighbours);
    for (const MOD_FACE neighbour : neighbours) addEdges(neighbour, around);
  }

  const auto middles = [](const MODENT_LIST& edges) {
    Points points;
    for (const MOD_EDGE edge : edges) {
      const FRPosition middle = edge.mid_pos();
      points.push_back({middle.x(), middle.y(), middle.z()});
    }
    // The order in which the modeler lists the edges then makes no difference.
    std::sort(points.begin(), points.end());
    return points;
  };
  return {middles(own), middles(around)};
}
