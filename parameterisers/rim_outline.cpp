/*
 * Builds a sheet from the edges in which the walls of an extrusion end, and maps its edges back to
 * those walls. OutlineOfRim tries the bottom plane, then the top one, and takes the first whose
 * edges form a profile. A boss, or failure in both planes, gives an empty outline.
 */
#include "parameterisers/rim_outline.h"

#include <cmath>
#include <vector>

#include "fr/interactive/utils.h"
#include "topology/coedges.h"

namespace {

struct RimEdge {
  MOD_EDGE edge;
  FRFACE wall;
};

bool LiesInPlane(const MOD_EDGE& edge, const FRPosition& onPlane, const FRUnitVector& normal) {
  for (const FRPosition& point : {edge.start_pos(), edge.mid_pos(), edge.end_pos()})
    if (std::abs((point - onPlane) % normal) > FR_KERN_RESABS) return false;
  return true;
}

/// One for each wall; none when a wall doesn't end there.
std::vector<RimEdge> RimAt(const FRPosition& onPlane, const TXPExtrudeFeature& feature) {
  std::vector<RimEdge> rim;
  for (const MOD_FACE wall : feature.ShellFaces) {
    const std::size_t before = rim.size();
    for (const MOD_COEDGE& coedge : CoedgesOf(wall))
      if (LiesInPlane(coedge.edge(), onPlane, feature.Axis)) rim.push_back({coedge.edge(), wall});
    if (rim.size() != before + 1) return {};
  }
  return rim;
}

}  // namespace

Outline OutlineOfRim(const TXPExtrudeFeature& feature) {
  if (feature.ExtrudeType == TXP_BOSS) return {};
  for (const FRPosition& onPlane : {feature.BottomPosition, feature.TopPosition}) {
    const std::vector<RimEdge> rim = RimAt(onPlane, feature);
    MODENT_LIST edges, ordered, sides;
    for (const RimEdge& side : rim) edges.push(side.edge);
    if (!InterAFRUtils::OrderProfileEdgeList(edges, ordered)) continue;
    Outline outline;
    outline.sheet = mil_modeler->CreateProfileSheetBody(ordered, nullptr, 0, feature.Axis);
    if (outline.sheet.isNULL()) continue;
    outline.sheet.all_edges(sides);
    // The edges of the sheet are matched to the rim by their middles, which has to happen before
    // the sheet is moved.
    for (const MOD_EDGE side : sides)
      for (const RimEdge& from : rim)
        if (side.mid_pos() == from.edge.mid_pos()) outline.wallOfEdge[side] = from.wall;
    // With the bottom at 0 and the top at 10 along the axis, an outline found on top moves by -10.
    // One found at the bottom stays.
    outline.sheet.transform(GetTranslateTransf(feature.Axis * ((feature.BottomPosition - onPlane) % feature.Axis)));
    return outline;
  }
  return {};
}
