#include "fr/profiles.h"
#include "pockets/pool/lowered_outline.h"
#include "pockets/pool/region_boundaries.h"
#include "pockets/setup/setup_cluster_model.h"
#include "pockets/setup/setup_recognizer.h"
#include "pockets/setup/view.h"
#include "topology/coedges.h"

// One pocket from one level of the view.

namespace {

using Faces = AFREntList<FRFACE>;

/// What stands on a line of the view, if it isn't a floor.
const Faces* FacesBehind(const McPocketVisibleEdgeGroup& edge, const McPocketVisibleFaceGroup* side) {
  const Faces* const faces = edge.WallFaces.Count()         ? &edge.WallFaces
                             : side && !side->IsNormalPlane ? &side->ModelFaces
                                                            : nullptr;
  return faces && faces->Count() ? faces : nullptr;
}

/// Where walls end along a direction. Blends may part them from ends that lean, which then give no depth.
FRPosition FarthestPointOf(const Faces& walls, const FRUnitVector& direction) {
  FRPosition farthest;
  bool isFirst = true;
  for (const MOD_FACE wall : walls) {
    for (const MOD_COEDGE& coedge : CoedgesOf(wall)) {
      FRPosition far, near;
      coedge.get_maxmin_points(direction, far, near);
      if (isFirst || (far - farthest) % direction > 0) farthest = far;
      isFirst = false;
    }
  }
  return farthest;
}

/// Where borders fall on one another but for the last digits, a strip of the view stays between them.
bool IsSliver(const FRUtilSheetFeature& level) {
  constexpr double kNarrowest = 0.01;  // millimetres: no tool gets in there
  const Faces& regions = level.GetFeatureFaces();
  AFREntList<FRCOEDGE> boundary;
  CheckFaceRegions(regions, boundary);
  double area = 0, border = 0;
  for (const MOD_FACE region : regions) area += region.area(FR_RESABS);
  for (const MOD_COEDGE coedge : boundary) border += coedge.edge().length();
  return 2 * area < kNarrowest * border;
}

void SetPoint(const FRPosition& point, FRMcPocketFeature& feature) {
  double xyz[3];
  point.get(xyz);
  feature.SetBottomAxialPoint(xyz);
}

}  // namespace

int McPocketSetupRecognizer::CreateFeature(FRUtilSheetFeature* level, McPocketSetupClusterModel& model) const {
  if (IsSliver(*level)) return 0;
  const McPocketSheetFeature& sheet = *model.SheetOf(level);
  auto feature = std::make_unique<FRMcPocketFeature>();
  feature->SetType(static_cast<FRMcFeatureType>(sheet.Kind));
  double axis[3];
  sheet.Direction.get(axis);
  feature->SetAxis(axis);
  SetEndFaces(sheet, *feature);
  SetSupportFaces(level, model, *feature);
  SetFillets(sheet, *feature);
  SetShellFaces(*level, sheet, *feature);
  // A wall that leans away under an opening doesn't show, but one at least has to. Around a top there is none, but
  // pointed islands are all top.
  if (sheet.Kind != kRaised && feature->GetCreatedShellFaces().Count() == 0) return 0;
  if (m_util.RecognizeHolesInPocket(feature->GetCreatedShellFaces())) return 0;
  SetBottomAxialPoint(sheet, *feature);
  CreateProfileSheetBody(*level, *feature);
  feature->SetFeatureID(model.Cluster->GetFeatures().Count() + 1);
  model.Cluster->GetFeatures().Append(feature.release());
  return 1;
}

void McPocketSetupRecognizer::SetEndFaces(const McPocketSheetFeature& sheet, FRMcPocketFeature& feature) const {
  if (sheet.Kind == kOpening) return;
  Faces floor;
  MergeSheetFaceLists(sheet.FloorGroups, floor);
  feature.SetCreatedEndFaces(floor);
}

/// The floors that will take the pocket in, or else what lies beyond its own walls.
void McPocketSetupRecognizer::SetSupportFaces(FRUtilSheetFeature* level, const McPocketSetupClusterModel& model,
                                              FRMcPocketFeature& feature) const {
  const McPocketSheetFeature& sheet = *model.SheetOf(level);
  AFRList<McPocketVisibleFaceGroup*> groups;
  if (sheet.Kind != kRaised)
    for (FRUtilSheetFeature* target : model.SheetModel->GetMergeTargets(level))
      if (const McPocketSheetFeature* taking = model.SheetOf(target)) groups.AddUniqueList(taking->FloorGroups);
  Faces support;
  MergeSheetFaceLists(groups.Count() ? groups : sheet.SupportGroups, support);
  feature.SetSharedEndFaces2(support);
  feature.SetSharedEndFaces1(sheet.SharedEndFaces);
}

void McPocketSetupRecognizer::SetFillets(const McPocketSheetFeature& sheet, FRMcPocketFeature& feature) const {
  const McPocketUtil util;
  Faces faces, around;
  MergeSheetFaceLists(sheet.FloorFilletGroups, faces);
  MergeSheetFaceLists(sheet.SupportFilletGroups, around);
  faces.AddUniqueList(around);
  AFRList<CflFeature*> fillets;
  for (const FRFACE& face : faces) {
    CflFeature* fillet = nullptr;
    if (util.GetFilletFeature(face, fillet) && fillet) fillets.Append(fillet->Copy());
  }
  feature.SetBottomFilletFlag(sheet.FloorFilletGroups.Count() > 0);
  feature.SetFillets(fillets);
  feature.SetCliffFeatureFlag(sheet.CliffFlag);
}

/// Walls that go up from the floor are the pocket's own; those that go down belong to what lies
/// deeper. Around something that rises out of a level it is the other way round.
void McPocketSetupRecognizer::SetShellFaces(const FRUtilSheetFeature& level, const McPocketSheetFeature& sheet,
                                            FRMcPocketFeature& feature) const {
  Faces created, shared, ordered;
  FRMcPocketFeature::EdgeFaces edgeFaces;
  const auto add = [&](const McPocketVisibleEdgeGroup& edge, const Faces& walls, Faces& to) {
    to.AddUniqueList(walls);
    ordered.AddList(walls);
    edgeFaces[edge.Edges[0]] = walls[0];
  };

  if (sheet.Kind == kOpening) {
    for (const McPocketVisibleEdgeGroup* edge : sheet.WallEdgeGroups)
      if (const Faces* walls = FacesBehind(*edge, edge->UpperGroup)) add(*edge, *walls, created);
    ordered = created;
  } else if (const McPocketVisibleFaceGroup* floor = sheet.FloorGroups[0]) {
    AFREntList<FRCOEDGE> boundary;
    CheckFaceRegions(level.GetFeatureFaces(), boundary);
    AFRList<McPocketVisibleEdgeGroup*> edges;
    CollectBoundaryVisibleEdgeLists(boundary, edges);
    for (const McPocketVisibleEdgeGroup* edge : edges) {
      const bool goesUp = edge->UpperGroup && edge->UpperGroup->Depth < floor->Depth - FR_RESABS && edge->LowerGroup;
      const Faces* const walls = FacesBehind(*edge, goesUp ? edge->UpperGroup : edge->LowerGroup);
      if (walls) add(*edge, *walls, goesUp == (sheet.Kind != kRaised) ? created : shared);
    }
  }
  feature.SetCreatedShellFaces(created);
  feature.SetSharedShellFaces(shared);
  feature.SetOrderedShellFaces(ordered);
  feature.SetEdgeFaceMap(edgeFaces);
}

void McPocketSetupRecognizer::SetBottomAxialPoint(const McPocketSheetFeature& sheet, FRMcPocketFeature& feature) const {
  if (sheet.Kind != kOpening) {
    const McPocketVisibleFaceGroup* const floor = sheet.FloorGroups[0];
    if (!floor || floor->Faces.Count() == 0) return;
    MOD_FACE region = floor->Faces[0];
    if (!region.is_live()) region = sheet.LevelRecord->GetFeatureFaces()[0];  // joined with another one since
    SetPoint(region.getPointOnFace() + sheet.Direction * sheet.Depth, feature);
    return;
  }
  Faces ends = feature.GetSharedEndFaces2();
  ends.AddUniqueList(feature.GetSharedEndFaces1());
  FRUtilPocketFeature pocket;
  pocket.SetSharedEndFaces(ends);
  pocket.SetCreatedShellFaces(feature.GetCreatedShellFaces());
  double depth = 0;
  FRPosition top, bottom;
  const int isKnown = FRPocketParameterizer().GetPocketDepth(&pocket, sheet.Direction, depth, &top, &bottom);
  SetPoint(isKnown ? bottom : FarthestPointOf(feature.GetCreatedShellFaces(), sheet.Direction), feature);
}

/// The outline of the level, moved down to the bottom of the pocket.
void McPocketSetupRecognizer::CreateProfileSheetBody(const FRUtilSheetFeature& level,
                                                     FRMcPocketFeature& feature) const {
  const MOD_FACE region = level.GetFeatureFaces()[0];
  if (region.isNULL()) return;
  AFREntList<FRCOEDGE> boundary;
  CheckFaceRegions(level.GetFeatureFaces(), boundary);
  double bottom[3];
  feature.GetBottomAxialPoint(bottom);
  FRMcPocketFeature::EdgeFaces moved;
  const MOD_BODY profile = LowerOutline(boundary, region, FRPosition(bottom), feature.GetEdgeFaceMap(), moved);
  if (profile.isNULL()) return;
  feature.SetEdgeFaceMap(moved);
  feature.SetProfileSheetBody(profile);
}
