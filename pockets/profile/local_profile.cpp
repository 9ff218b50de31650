#include "foundation/entity_lists.h"
#include "fr/profiles.h"
#include "pockets/profile/floor_shadow.h"
#include "pockets/profile/profile_builder.h"
#include "pockets/profile/profile_mapping.h"
#include "profiles/cutting_sheet.h"
#include "profiles/lone_wall.h"

// The outline of one pocket: its floor when that is as large as the pocket, else the section of its
// walls at the bottom. Where walls give none, as a ring of one or a ring with gaps, the floor and its
// blends still cover the whole pocket.

namespace {

using Faces = AFREntList<FRFACE>;
using Edges = AFREntList<FREDGE>;

MOD_BODY SheetWithin(const Edges& rim, const FRUnitVector& normal) {
  return mil_modeler->CreateProfileSheetBody(EntitiesOf(rim), nullptr, 0, normal);
}

/// Blends between floor and walls make the floor smaller than the pocket, and some pockets have none.
bool HasWholeFloor(const FRMcPocketFeature& feature) {
  return !feature.GetBottomFilletFlag() &&
         (feature.GetType() == FRMcFeatureType::Floor || feature.GetType() == FRMcFeatureType::None);
}

MOD_BODY SheetOfFloor(const FRMcPocketFeature& feature) {
  const Faces floor = feature.GetCreatedEndFaces();
  if (floor.Count() == 1 && FRRegion(floor).GetOuterLoops().Count() <= 1) {
    const MOD_BODY sheet = MOD_FACE(floor[0]).make_sheet();
    if (!sheet.isNULL()) return sheet;
  }
  Edges rim;
  FRFaceUtil::GetOuterBoundaryEdges(floor, rim);
  return SheetWithin(rim, AxisOf(feature));
}

/// Through pockets whose walls give no section are outlined by the rim of their opening: an inner
/// loop of a flat face.
MOD_BODY SheetOfOpening(const FRMcPocketFeature& feature) {
  const FRRegion walls(feature.GetOrderedShellFaces());
  if (walls.GetOuterLoops().Count() != 2) return {};
  for (const FRBoundary* boundary : walls.GetOuterLoops()) {
    AFREntList<FRCOEDGE> coedges;
    boundary->GetBoundaryCoedges(coedges);
    const MOD_COEDGE outside = MOD_COEDGE(coedges[0]).partner();
    if (outside.isNULL() || outside.loop().external() || !outside.owner_face().is_planar()) continue;
    Edges rim;
    boundary->GetBoundaryEdges(rim);
    return SheetWithin(rim, -AxisOf(feature));
  }
  return {};
}

/// Pairs of neighbouring walls that are one surface without an edge between them.
int CountSplitShellFaces(const FRMcPocketFeature& feature) {
  const Faces& walls = feature.GetOrderedShellFaces();
  int split = 0;
  for (int i = 0; i < walls.Count(); ++i) {
    const MOD_FACE wall(walls[i]), next(walls[(i + 1) % walls.Count()]);
    split += wall.find_common_coedge(next).isNULL() && wall.geometry_is_same(next);
  }
  return split;
}

/// Walls that only stand beside the floor may close another ring, which is no outline of it.
bool CoversFloor(const MOD_BODY& outline, const FRMcPocketFeature& feature) {
  if (outline.isNULL() || outline.num_faces() == 0) return false;
  if (feature.GetType() != FRMcFeatureType::Floor) return true;
  constexpr double kLargestError = 0.001;  // of the area
  double floor = 0;
  for (const MOD_FACE face : feature.GetCreatedEndFaces()) floor += face.area(FR_RESABS);
  return outline.face().area(FR_RESABS) > (1 - kLargestError) * floor;
}

}  // namespace

void McPocketProfileBuilder::BuildLocalProfile(FRMcPocketFeature& feature, McPocketSheetMaps& maps) const {
  if (feature.GetCliffFeatureFlag()) return;
  if (HasWholeFloor(feature)) {
    const MOD_BODY sheet = SheetOfFloor(feature);
    if (!sheet.isNULL()) {
      feature.SetProfileSheetBody(sheet);
      return MapProfileSheet(feature, maps);
    }
  }
  if (BuildShellEdgeProfile(feature, maps)) return;
  if (feature.GetDegenerateFlag() == 1 && BuildDegenerateProfile(feature, maps)) return;
  MOD_BODY shadow = ShadowOfFloor(m_util, feature, m_box);
  if (!CoversFloor(shadow, feature)) return shadow.delete_body();
  feature.SetProfileSheetBody(shadow);
  MapProfileSheetWithLimits(feature, maps, AFR_Lin_List());
}

/// The walls, each between the two edges that bound it.
int McPocketProfileBuilder::BuildShellEdgeProfile(FRMcPocketFeature& feature, McPocketSheetMaps& maps) const {
  const Edges& edges = feature.GetShellEdges();
  const Faces& walls = feature.GetOrderedShellFaces();
  if (edges.Count() != walls.Count() && edges.Count() + CountSplitShellFaces(feature) != walls.Count()) return 0;
  Limits limits;
  FRParamUtils().BuildFaceInfoList(edges, walls, limits);
  if (walls.Count() == 1 && edges.Count() == 0)
    limits.push(BoundLoneWall(walls[0], BottomOf(feature), AxisOf(feature)));
  return BuildProfileByIntersection(feature, limits, maps);
}

/// Where an edge between two walls was found at a corner only, straight walls bound one another.
int McPocketProfileBuilder::BuildDegenerateProfile(FRMcPocketFeature& feature, McPocketSheetMaps& maps) const {
  const FRUnitVector axis = AxisOf(feature);
  const Faces none;
  const FRUtilPocketFeature pocket(feature.GetCreatedShellFaces(), feature.GetSharedShellFaces(),
                                   feature.GetCreatedEndFaces(), none, none, none);
  const FRPocketParameterizer parameterizer;
  const FRPocketExtrusionType extrusion = parameterizer.CheckIsExtrude(feature.GetCreatedShellFaces(), &pocket, axis);
  if (extrusion != FRPocketExtrusionType::Planar && extrusion != FRPocketExtrusionType::Swept) return 0;
  FRPocketTaperInfo taper;
  parameterizer.GetPocketTaperInfo(&pocket, axis, &taper);
  if (!taper.IsUniformDraft() || std::abs(taper.GetUniformDraftAngle()) >= FR_RESABS) return 0;

  Edges along;
  for (const FREDGE& edge : feature.GetShellEdges()) {
    if (parallel(axis, MOD_EDGE(edge).start_pos() - MOD_EDGE(edge).end_pos())) along.AddUnique(edge);
  }
  feature.SetShellEdges(along);
  Limits limits;
  FRParamUtils().BuildSurfaceInfoList(feature.GetOrderedShellFaces(), limits);
  return BuildProfileByIntersection(feature, limits, maps);
}

/// Cuts the walls with the plane through the pocket's bottom. The limits are used up.
int McPocketProfileBuilder::BuildProfileByIntersection(FRMcPocketFeature& feature, Limits& limits,
                                                       McPocketSheetMaps& maps) const {
  const FRUnitVector axis = AxisOf(feature);
  Faces own = feature.GetCreatedShellFaces(), virtualFaces;
  feature.GetVirtualFaces(virtualFaces);
  own.AddUniqueList(virtualFaces);

  FRParamUtils utils;
  utils.SetCurveDirectionClues(limits, -axis, feature.GetSharedShellFaces(), own);
  const CuttingSheet plane(BottomOf(feature), axis, RoomForOutlines(m_box));
  FRProfile* profile = nullptr;
  MOD_BODY outline;
  if (utils.CreateProfileSketchUsingIntersection(limits, plane.Body(), profile, 0, 0)) {
    outline = utils.GetProfileSheetBody();
  } else if (feature.GetType() == FRMcFeatureType::Through) {
    outline = SheetOfOpening(feature);
  }
  const int made = CoversFloor(outline, feature);
  if (!made) {
    outline.delete_body();
  } else {
    feature.SetProfileSheetBody(outline);
    if (limits.num_entry() > 0)
      MapProfileSheetWithLimits(feature, maps, limits);
    else
      MapProfileSheet(feature, maps);
  }
  utils.DeleteFaceInfoList(limits);
  utils.DeleteProfiles(profile);
  return made;
}
