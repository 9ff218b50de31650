#include "fr/profiles.h"
#include "pockets/pool/lowered_outline.h"
#include "pockets/pool/region_boundaries.h"
#include "pockets/profile/profile_builder.h"
#include "topology/coedges.h"

// The outline of a pocket whose region on the cluster's sheet has grown over its neighbours. One
// walk around the region gives the walls in their order, the edges at the corners and the outline,
// which is then moved down to the pocket's bottom.

namespace {

using Faces = AFREntList<FRFACE>;

/// What a pocket gets to know of itself.
struct Outline {
  MOD_BODY sheet;
  FRMcPocketFeature::EdgeFaces wallOfSide;
  Faces walls, own, shared;  // the latter two: a wall may be both
  FRMcPocketFeature::Edges corners;
};

/// Pieces of one side: the same wall behind them and the same kind of curve.
bool AreEdgesOnSameFace(const MOD_EDGE& a, const MOD_EDGE& b, const McPocketSheetMaps& maps) {
  const FRFACE* const wallA = maps.SheetEdgeFaceMap.Find(a);
  const FRFACE* const wallB = maps.SheetEdgeFaceMap.Find(b);
  return wallA && wallB && *wallA == *wallB && a.analytic_type() == b.analytic_type();
}

/// Whether the wall looks into the region that lies to the left of the coedge.
bool LooksInwards(const MOD_FACE& wall, const MOD_COEDGE& coedge, const FRUnitVector& up) {
  const FRVector inwards = FRVector(up) * FRVector(coedge.mid_tangent());
  return inwards % NormalNear(wall, coedge.mid_pos()) > FR_RESABS;
}

/// A wall that was the pocket's own stays so; of the new ones those are that look into the pocket.
void WalkAround(const AFREntList<FRCOEDGE>& boundary, const FRUnitVector& up, const Faces& old,
                const McPocketSheetMaps& maps, Outline& outline) {
  for (int i = 0; i < boundary.Count(); ++i) {
    const MOD_COEDGE before = boundary[i], coedge = boundary[(i + 1) % boundary.Count()];
    if (const FRFACE* const wall = maps.SheetEdgeFaceMap.Find(coedge.edge())) {
      outline.walls.AddUnique(*wall);
      (old.Contains(*wall) || LooksInwards(*wall, coedge, up) ? outline.own : outline.shared).AddUnique(*wall);
    }
    if (AreEdgesOnSameFace(before.edge(), coedge.edge(), maps)) continue;
    if (const FREDGE* const corner = maps.SheetVertexEdgeMap.Find(coedge.GetStartVertex()))
      outline.corners.Append(*corner);
  }
}

bool IsUpright(const MOD_FACE& wall, const FRUnitVector& axis) {
  return perpendicular(wall.normal(wall.get_point_on_face()), axis);
}

/// Against the axis, which goes down.
bool RisesAbove(const FRPosition& bottom, const MOD_FACE& wall, const FRUnitVector& axis) {
  MODENT_LIST border;
  wall.all_coedges(&border, &border);
  return ReachAlong(border, axis).low < (bottom - FRPosition()) % axis - FR_RESABS;
}

/// Outlines from different depths don't meet where walls lean: the border then has small steps.
/// If the walls that rise from the bottom close a ring, their section there is the true outline.
void CutLeaningWalls(const FRMcPocketFeature& pocket, Outline& outline) {
  constexpr double kLargestDifference = 0.1;  // of the area: a larger one is another outline
  const FRUnitVector axis = AxisOf(pocket);
  const FRPosition bottom = BottomOf(pocket);
  Faces ring;
  for (const MOD_FACE wall : outline.walls) {
    if (RisesAbove(bottom, wall, axis)) ring.Append(wall);
  }
  if (std::all_of(ring.begin(), ring.end(), [&](const FRFACE& wall) { return IsUpright(wall, axis); })) return;

  FRUtilPocketFeature walls;
  walls.SetCreatedShellFaces(ring);
  Outline section;
  const FRPocketParameterizer parameterizer;
  if (!parameterizer.CreateProfileSheetBody(&walls, bottom, axis, section.sheet, section.wallOfSide)) return;
  const double area = outline.sheet.face().area(FR_RESABS);
  if (std::fabs(section.sheet.face().area(FR_RESABS) - area) > kLargestDifference * area) {
    section.sheet.delete_body();
    return;
  }
  parameterizer.GetShellEdges(&walls, section.corners);
  section.walls = ring;
  section.own = outline.own;
  section.shared = outline.shared;
  outline.sheet.delete_body();
  outline = section;
}

Faces Those(const Faces& walls, const Faces& wanted) {
  Faces found;
  for (const FRFACE& wall : walls)
    if (wanted.Contains(wall)) found.Append(wall);
  return found;
}

void Give(Outline& outline, FRMcPocketFeature& pocket) {
  pocket.SetEdgeFaceMap(outline.wallOfSide);
  pocket.SetProfileSheetBody(outline.sheet);
  pocket.SetShellEdges(outline.corners);
  pocket.SetOrderedShellFaces(outline.walls);
  pocket.SetCreatedShellFaces(Those(outline.walls, outline.own));
  pocket.SetSharedShellFaces(Those(outline.walls, outline.shared));
  pocket.SetVirtualShellFaces({});
  pocket.SetVirtualOpenShellFaces({});
}

}  // namespace

/// 0, with the pocket as it was, when there is no such outline.
int McPocketProfileBuilder::BuildExtendedFeatureProfile(FRMcPocketFeature& pocket,
                                                        const McPocketSheetMaps& maps) const {
  FRUtilSheetFeature* const feature = pocket.GetSheetFeature();
  if (!maps.ExtendedSheetFeatures.Contains(feature) || feature->GetFeatureFaces().Count() == 0) return 1;
  const MOD_FACE region = feature->GetFeatureFaces()[0];
  AFREntList<FRCOEDGE> boundary;
  CheckFaceRegions(feature->GetFeatureFaces(), boundary);

  Outline outline;
  outline.sheet = LowerOutline(boundary, region, BottomOf(pocket), maps.SheetEdgeFaceMap, outline.wallOfSide);
  if (outline.sheet.isNULL()) return 0;
  WalkAround(boundary, region.planar_normal(), pocket.GetCreatedShellFaces(), maps, outline);
  if (AxisOf(pocket) == region.planar_normal()) {
    outline.corners.Reverse();
    outline.walls.Reverse();
  }
  CutLeaningWalls(pocket, outline);
  Give(outline, pocket);
  return 1;
}
