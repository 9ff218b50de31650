#include "pockets/profile/profile_builder.h"

// The outline of a pocket whose region on the cluster's sheet has grown over its neighbours. One
// walk around the region gives the walls in their order, the edges at the corners and the outline,
// which is then moved down to the pocket's bottom.

namespace {

using Faces = AFREntList<FRFACE>;

/// What a walk has gathered.
struct Walk {
  Faces walls, own, shared;
  AFREntList<FREDGE> corners;
};

/// Pieces of one side: the same wall behind them and the same kind of curve.
bool AreEdgesOnSameFace(const MOD_EDGE& a, const MOD_EDGE& b, const McPocketSheetMaps& maps) {
  const FRFACE* const wallA = maps.SheetEdgeFaceMap.Find(a);
  const FRFACE* const wallB = maps.SheetEdgeFaceMap.Find(b);
  return wallA && wallB && *wallA == *wallB && a.analytic_type() == b.analytic_type();
}

Faces Those(const Faces& walls, const Faces& wanted) {
  Faces found;
  for (const FRFACE& wall : walls)
    if (wanted.Contains(wall)) found.Append(wall);
  return found;
}

/// Whether the wall looks into the region that lies to the left of the coedge.
bool LooksInwards(const MOD_FACE& wall, const MOD_COEDGE& coedge, const FRUnitVector& up) {
  const FRVector inwards = FRVector(up) * FRVector(coedge.mid_tangent());
  const FRUnitVector normal =
      wall.is_planar() ? wall.planar_normal() : wall.normal(wall.get_closest_point(coedge.mid_pos()));
  return inwards % normal > FR_RESABS;
}

/// A wall that was the pocket's own stays so; of the new ones those are that look into the pocket.
Walk WalkAround(const AFREntList<FRCOEDGE>& boundary, const FRUnitVector& up, const Faces& old,
                const McPocketSheetMaps& maps) {
  Walk walk;
  for (int i = 0; i < boundary.Count(); ++i) {
    const MOD_COEDGE before = boundary[i], coedge = boundary[(i + 1) % boundary.Count()];
    if (const FRFACE* const wall = maps.SheetEdgeFaceMap.Find(coedge.edge())) {
      walk.walls.AddUnique(*wall);
      (old.Contains(*wall) || LooksInwards(*wall, coedge, up) ? walk.own : walk.shared).AddUnique(*wall);
    }
    if (AreEdgesOnSameFace(before.edge(), coedge.edge(), maps)) continue;
    if (const FREDGE* const corner = maps.SheetVertexEdgeMap.Find(coedge.GetStartVertex()))
      walk.corners.Append(*corner);
  }
  return walk;
}

/// The outline of the region, moved along its normal down to the pocket's bottom.
MOD_BODY MovedOutline(const MODENT_LIST& edges, const MOD_FACE& sheet, const FRPosition& bottom) {
  FRPosition point;
  FRUnitVector up;
  sheet.GetSimplifiedPlaneParams(point, up);
  MOD_BODY outline = mil_modeler->CreateProfileSheetBody(edges, nullptr, 0, up);
  outline.transform(GetTranslateTransf(up * ((bottom - point) % up)));
  return outline;
}

}  // namespace

/// 0, with the pocket as it was, when there is no such outline.
int McPocketProfileBuilder::BuildExtendedFeatureProfile(FRMcPocketFeature& pocket,
                                                        const McPocketSheetMaps& maps) const {
  FRUtilSheetFeature* const feature = pocket.GetSheetFeature();
  if (!maps.ExtendedSheetFeatures.Contains(feature) || feature->GetFeatureFaces().Count() == 0) return 1;
  const MOD_FACE sheet = feature->GetFeatureFaces()[0];
  const FRUnitVector up = sheet.planar_normal();
  AFREntList<FRCOEDGE> boundary;
  m_util.CheckFaceRegions(feature->GetFeatureFaces(), boundary);

  MODENT_LIST edges, sides;
  for (const MOD_COEDGE coedge : boundary) edges.push(coedge.edge());
  MOD_BODY outline = MovedOutline(edges, sheet, BottomOf(pocket));
  outline.all_edges(sides);
  FRMcPocketFeature::EdgeFaces wallOfSide;
  m_util.MatchProfileEdges(edges, sides, maps.SheetEdgeFaceMap, wallOfSide, up);
  if (outline.isNULL() || sides.num_ents() > 0) {  // a side that stands for no edge
    outline.delete_body();
    return 0;
  }

  Walk walk = WalkAround(boundary, up, pocket.GetCreatedShellFaces(), maps);
  if (AxisOf(pocket) == up) {
    walk.corners.Reverse();
    walk.walls.Reverse();
  }
  pocket.SetEdgeFaceMap(wallOfSide);
  pocket.SetProfileSheetBody(outline);
  pocket.SetShellEdges(walk.corners);
  pocket.SetOrderedShellFaces(walk.walls);
  pocket.SetCreatedShellFaces(Those(walk.walls, walk.own));
  pocket.SetSharedShellFaces(Those(walk.walls, walk.shared));
  pocket.SetVirtualShellFaces({});
  pocket.SetVirtualOpenShellFaces({});
  return 1;
}
