/*
 * Looks along the given axis from the loops of the sheet regions to the pockets' outlines, and
 * copies what is known of an outline's corner or side to the sheet vertex or edge in line with it.
 * Both mapping functions walk the same loops. An entry that is already there is kept, so where two
 * regions share a vertex or an edge, the earlier feature decides.
 */
#include "pockets/profile/sheet_maps.h"

namespace {

/// Shows each loop around a pocket's region together with the pocket's own outline.
template <class Use>
void ForEachLoop(const McPocketSheetMaps& maps, Use use) {
  for (FRUtilSheetFeature* feature : maps.SheetFeatures) {
    const FRMcPocketFeature* const pocket = maps.PocketOf(feature);
    if (!pocket) continue;
    const MOD_BODY outline = pocket->GetProfileSheetBody();
    const FRRegion region(feature->GetFeatureFaces());
    for (const FRBoundary* loop : region.GetOuterLoops()) {
      use(*loop, outline);
      if (feature->GetFeatureFaces().Count() == 1) break;  // the others are holes
    }
  }
}

/// The side of the outline that lies below or above a point, the straightest above all.
MOD_EDGE SideInLine(const FRPosition& point, const MODENT_LIST& sides, const FRUnitVector& axis) {
  // Each pass allows ten times the deviation of the one before, so an oblique side can't win just
  // by coming earlier in the list. The measure is 1 minus the cosine: 0.01 radians off the axis
  // gives about 0.00005.
  for (double tolerance = FR_RESNOR; tolerance < FR_RESABS; tolerance *= 10) {
    for (const MOD_EDGE side : sides) {
      FRPosition closest;
      if (side.GetClosestPointOn(point, closest) && 1 - std::fabs(normalise(point - closest) % axis) < tolerance)
        return side;
    }
  }
  return {};
}

}  // namespace

void MapSheetVertices(const FRUnitVector& axis, McPocketSheetMaps& maps) {
  ForEachLoop(maps, [&](const FRBoundary& loop, const MOD_BODY& outline) {
    AFREntList<FRVERTEX> vertices;
    loop.GetBoundaryVertices(vertices);
    MODENT_LIST corners;
    outline.all_vertices(corners);
    for (const MOD_VERTEX corner : corners) {
      const FREDGE* const edge = maps.ProfileVertexEdgeMap.Find(corner);
      if (!edge) continue;
      for (const MOD_VERTEX vertex : vertices) {
        // The first vertex in line that has no edge yet is enough for a corner.
        if (maps.SheetVertexEdgeMap.Find(vertex) || !vertex.get_point().is_on_line(axis, corner.get_point())) continue;
        maps.SheetVertexEdgeMap[vertex] = *edge;
        break;
      }
    }
  });
}

void MapSheetEdges(const FRUnitVector& axis, McPocketSheetMaps& maps) {
  ForEachLoop(maps, [&](const FRBoundary& loop, const MOD_BODY& outline) {
    AFREntList<FREDGE> edges;
    loop.GetBoundaryEdges(edges);
    MODENT_LIST sides;
    outline.all_edges(sides);
    for (const MOD_EDGE edge : edges) {
      if (maps.SheetEdgeFaceMap.Find(edge)) continue;
      // The middle stands for the whole edge, since at an end two sides may be equally near.
      const MOD_EDGE side = SideInLine(edge.mid_pos(), sides, axis);
      const FRFACE* const wall = side.isNULL() ? nullptr : maps.ProfileEdgeFaceMap.Find(side);
      if (wall) maps.SheetEdgeFaceMap[edge] = *wall;
    }
  });
}
