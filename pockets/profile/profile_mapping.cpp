/*
 * Matches the vertices and edges of a pocket's profile sheet with its shell edges and ordered
 * walls by testing points against their geometry. Both entry points go through Map, which asks a
 * ProfileMapping about each vertex and side and stores what it finds; a flag sets how far the
 * search may go. The pocket must have its profile sheet, shell edges and ordered walls before. A
 * corner without an edge gets no entry.
 */
#include "pockets/profile/profile_mapping.h"

#include <cfloat>

#include "fr/profiles.h"
#include "values/entries.h"

namespace {

using Faces = AFREntList<FRFACE>;

// Holds the pocket and the limits by reference, so both must outlive it.
class ProfileMapping {
 public:
  ProfileMapping(const FRMcPocketFeature& feature, const AFR_Lin_List& limits, bool alongWalls)
      : m_feature(feature), m_limits(limits), m_alongWalls(alongWalls) {}

  /// The edge between two walls that passes through a corner of the outline.
  FREDGE EdgeThrough(const FRPosition& corner) const {
    if (!m_alongWalls) {
      return First(
          [&](const MOD_EDGE& edge) { return edge.is_on_edge(corner) || edge.geometry().TestPointOnCurve(corner, 1); });
    }
    // An edge that ends at the corner goes before one whose curve merely passes through it. With
    // edges from 0 to 5 and from 5 to 10 on one line, a corner at 10 may lie on both curves, but
    // only the second edge ends there, wherever it stands in the list.
    const FREDGE ending =
        First([&](const MOD_EDGE& edge) { return edge.start_pos() == corner || edge.end_pos() == corner; });
    if (!ending.isNULL()) return ending;
    return First([&](const MOD_EDGE& edge) { return edge.geometry().TestPointOnCurve(corner, 1); });
  }

  /// The wall on which a side of the outline lies. A section may run beside the faces it was cut
  /// from: then the nearest one counts, first of those that end where the side ends.
  FRFACE WallUnder(const MOD_EDGE& side) const {
    // The middle is tested because an end of the side may lie on the neighbouring wall as well.
    const FRPosition middle = side.mid_pos();
    for (const FRFACE& wall : m_feature.GetOrderedShellFaces()) {
      if (MOD_FACE(wall).IsOnFace(middle, 0)) return wall;
    }
    if (m_alongWalls) return {};
    Faces limited;
    for (const FRFaceWithLimits* limits : EntriesOf<FRFaceWithLimits>(m_limits)) {
      if (limits && EndsAtLimits(side, *limits)) limited.Append(limits->GetFace());
    }
    // No wall with matching limits leaves the list empty and the result null; then all the ordered
    // walls compete.
    const FRFACE nearest = Nearest(limited, middle);
    return nearest.isNULL() ? Nearest(m_feature.GetOrderedShellFaces(), middle) : nearest;
  }

 private:
  template <class Condition>
  FREDGE First(const Condition& holds) const {
    for (const FREDGE& edge : m_feature.GetShellEdges()) {
      if (holds(MOD_EDGE(edge))) return edge;
    }
    return {};
  }

  // Both curves must exist. The side may run either way between them, so its ends are tested in
  // both orders.
  static bool EndsAtLimits(const MOD_EDGE& side, const FRFaceWithLimits& limits) {
    FRCURVE curve1, curve2;
    if (!limits.GetCurve1(curve1) || !limits.GetCurve2(curve2)) return false;
    const MOD_CURVE first(curve1), second(curve2);
    const FRPosition start = side.start_pos(), end = side.end_pos();
    return (first.TestPointOnCurve(start, 1) && second.TestPointOnCurve(end, 1)) ||
           (first.TestPointOnCurve(end, 1) && second.TestPointOnCurve(start, 1));
  }

  static FRFACE Nearest(const Faces& faces, const FRPosition& point) {
    double best = DBL_MAX;
    FRFACE nearest;
    for (const FRFACE& face : faces) {
      const double distance = MOD_FACE(face).GetShortestDistance(point);
      // A later face must be nearer by more than the tolerance: of two walls at the same distance,
      // the first in the list stays.
      if (distance >= best - FR_KERN_RESABS) continue;
      best = distance;
      nearest = face;
    }
    return nearest;
  }

  const FRMcPocketFeature& m_feature;
  const AFR_Lin_List& m_limits;
  const bool m_alongWalls;
};

/// Islands keep no mapping.
void Map(FRMcPocketFeature& feature, const ProfileMapping& mapping, McPocketSheetMaps& maps) {
  if (feature.GetType() == FRMcFeatureType::Island) return;
  const MOD_FACE outline = MOD_BODY(feature.GetProfileSheetBody()).face();
  MODENT_LIST corners, sides;
  outline.all_vertices(corners);
  outline.all_edges(sides);
  for (const MOD_ENT& entity : corners) {
    const MOD_VERTEX corner(entity);
    const FREDGE edge = mapping.EdgeThrough(corner.get_point());
    if (!edge.isNULL()) maps.ProfileVertexEdgeMap[corner] = edge;
  }
  FRMcPocketFeature::EdgeFaces walls;
  for (const MOD_ENT& entity : sides) {
    const MOD_EDGE side(entity);
    const FRFACE wall = mapping.WallUnder(side);
    if (!wall.isNULL()) maps.ProfileEdgeFaceMap[side] = walls[side] = wall;
  }
  feature.SetEdgeFaceMap(walls);
}

}  // namespace

void MapProfileSheet(FRMcPocketFeature& feature, McPocketSheetMaps& maps) {
  const AFR_Lin_List none;
  Map(feature, {feature, none, true}, maps);
}

void MapProfileSheetWithLimits(FRMcPocketFeature& feature, McPocketSheetMaps& maps, const AFR_Lin_List& limits) {
  Map(feature, {feature, limits, false}, maps);
}
