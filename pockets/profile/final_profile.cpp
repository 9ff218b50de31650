#include "pockets/model/clustering.h"
#include "pockets/pool/region_boundaries.h"
#include "pockets/profile/profile_builder.h"

// Takes the pockets of a cluster away one by one, children before their parents. What a pocket
// merges into is what it rests on; a pocket that takes another one in gets a new outline when its
// turn comes, if the other one reached beyond it.

namespace {

using Faces = AFREntList<FRFACE>;
using Coedges = AFREntList<FRCOEDGE>;

/// The floor of the pocket below; a ring of walls has one only where it ends.
const Faces& CarryingFaces(const FRMcPocketFeature& below) {
  const bool hasFloor = below.GetCreatedEndFaces().Count() > 0 || below.GetType() != FRMcFeatureType::Ring;
  return hasFloor ? below.GetCreatedEndFaces() : below.GetSharedEndFaces1();
}

/// Old support faces in the plane of the new ones stay, in front of them.
Faces JoinSupports(const Faces& old, const Faces& carrying) {
  Faces supports = carrying;
  for (const MOD_FACE face : old) {
    if (face.geometry_is_same(carrying[0]) && !supports.Contains(face)) supports.Insert(face, 0);
  }
  return supports;
}

void MergeFeatureFaces(FRMcPocketFeature& target, const FRMcPocketFeature& source) {
  Faces floor = target.GetCreatedEndFaces(), walls = target.GetCreatedShellFaces(),
        supports = target.GetSharedEndFaces2();
  target.SetCreatedEndFaces(floor.AddList(source.GetCreatedEndFaces()));
  target.SetCreatedShellFaces(walls.AddList(source.GetCreatedShellFaces()));
  target.SetSharedEndFaces2(supports.AddList(source.GetSharedEndFaces2()));
  if (source.GetOpenSlotWithIslandFlag()) target.SetOpenSlotWithIslandFlag(1);
}

/// What stood in the one pocket stands in the other from now on, and the other in what the one stood in.
void InheritRelatives(FRMcPocketFeature& heir, FRMcPocketFeature& gone) {
  for (FRMcPocketFeature* parent : gone.GetParentFeatures()) {
    if (parent != &heir) Link(&heir, parent);
  }
  for (FRMcPocketFeature* child : gone.GetChildFeatures()) {
    if (child != &heir) Link(child, &heir);
  }
}

/// Whether a pocket that was taken in reached the outline of the one around it.
bool ReachesOutline(const Coedges& boundary, const FRUtilSheetFeature& taker) {
  const Faces& region = taker.GetFeatureFaces();
  const auto isInside = [&](const MOD_COEDGE& coedge) { return region.Contains(coedge.owner_face_partner()); };
  if (std::all_of(boundary.begin(), boundary.end(), isInside)) return false;  // spares the walk around
  Coedges outline;
  CheckFaceRegions(region, outline);
  return std::any_of(boundary.begin(), boundary.end(), [&](const FRCOEDGE& c) { return outline.Contains(c); });
}

}  // namespace

void McPocketProfileBuilder::BuildClusterFinalProfiles(McPocketClusterModel& model) const {
  const Pockets pockets = model.Cluster->GetFeatures();
  const FRMcPocketFeature* const last = pockets[pockets.Count() - 1];
  for (FRMcPocketFeature* pocket : pockets) {
    if (!pocket || !model.Cluster->GetFeatures().Contains(pocket)) continue;  // others may have taken it in
    if (pocket == last && IsBareFloor(*pocket)) {
      model.Cluster->RemoveFeature(pocket);
    } else if (pocket->GetSheetFeature()) {
      BuildFinalProfile(pocket->GetSheetFeature(), model);
    }
  }
}

/// The host may keep a pocket as it is.
void McPocketProfileBuilder::BuildFinalProfile(FRUtilSheetFeature* feature, McPocketClusterModel& model) const {
  FRMcPocketFeature* const pocket = model.SheetMaps.PocketOf(feature);
  if (!pocket) return;
  const int rests = CanBuildFinalProfile(feature, model);
  if (rests || pocket->GetOpenSlotWithIslandFlag()) BuildExtendedFeatureProfile(*pocket, model.SheetMaps);
  if (!rests) return;
  if (!afr_notify_application(FRMsg::FRMCPOCKET_FINAL_PROFILE_DONE, pocket)) return;

  ResolveSupportAndShellFaces(*pocket, model);
  Coedges boundary;
  CheckFaceRegions(feature->GetFeatureFaces(), boundary);
  const FRSheetSuppressorControls controls;
  McPocketSheetModel& sheet = *model.SheetModel;
  if (sheet.SuppressFeature(sheet.GetSuppressionModel(), feature, &controls))
    UpdateClusterAfterSuppression(feature, boundary, model);
  else
    model.SheetMaps.SheetFeatures.Remove(feature);
}

/// The pocket rests on the floor of the one that it merges into. Walls that end there are its own;
/// the others reach beyond it.
void McPocketProfileBuilder::ResolveSupportAndShellFaces(FRMcPocketFeature& pocket, McPocketClusterModel& model) const {
  FRUtilSheetFeature* const target = model.SheetModel->GetMergeTargets(pocket.GetSheetFeature())[0];
  const FRMcPocketFeature* const below = target ? model.SheetMaps.PocketOf(target) : nullptr;
  if (!below || IsBareFloor(pocket)) return;
  const Faces &around = pocket.GetSharedEndFaces2(), &carrying = CarryingFaces(*below);
  // On the sheet, a floor far away looks as if it were beside the pocket.
  if (std::none_of(carrying.begin(), carrying.end(), [&](const FRFACE& face) { return around.Contains(face); })) return;
  const Faces supports = JoinSupports(around, carrying);

  Faces own, open = pocket.GetVirtualShellFaces();
  for (const MOD_FACE wall : pocket.GetCreatedShellFaces()) {
    MODENT_LIST edges;
    m_util.GetConvexCoedges(wall, edges);
    for (const MOD_COEDGE edge : edges) {
      CflFeature* blend = nullptr;
      int flag = 0;
      const FRFACE beyond = m_util.GetCoedgeAcrossFillets(edge, blend, flag).owner_face();
      if (supports.Contains(beyond))
        own.AddUnique(wall);
      else
        open.Remove(wall);
    }
  }
  if (own.Count() == 0 && pocket.GetCreatedShellFaces().Count() > 0) return;
  for (const FRFACE& wall : pocket.GetCreatedShellFaces())
    if (!own.Contains(wall)) open.AddUnique(wall);
  pocket.SetSharedEndFaces2(supports);
  pocket.SetCreatedShellFaces(own);
  pocket.SetVirtualShellFaces(open);
}

/// The pocket that took the region in grows by everything that the merge swallowed.
void McPocketProfileBuilder::UpdateClusterAfterSuppression(FRUtilSheetFeature* suppressed, const Coedges& boundary,
                                                           McPocketClusterModel& model) const {
  McPocketSheetMaps& maps = model.SheetMaps;
  const SheetFeatures merged = model.SheetModel->GetMergedFeatures(), gone = model.SheetModel->GetDeletedFeatures();
  if (merged.Count() > 0) {
    FRUtilSheetFeature* const taker = merged[0];
    if (taker->GetFeatureLevel() == kBaseLevel) return;
    if (!maps.ExtendedSheetFeatures.Contains(taker) && ReachesOutline(boundary, *taker))
      maps.ExtendedSheetFeatures.Append(taker);

    FRMcPocketFeature* const pocket = maps.PocketOf(taker);
    if (!pocket) return;
    pocket->SetFeatureExtendedFlag(1);
    for (FRUtilSheetFeature* feature : gone) {
      FRMcPocketFeature* const swallowed = maps.PocketOf(feature);
      if (!swallowed || feature == suppressed || feature == taker) continue;
      MergeFeatureFaces(*pocket, *swallowed);
      InheritRelatives(*pocket, *swallowed);
      maps.SheetFeatures.Remove(feature);
      model.SheetModel->PassFaces(feature->GetFeatureFaces(), taker);
      model.Cluster->RemoveFeature(swallowed);
    }
  }
  maps.SheetFeatures.Remove(suppressed);
}
