#include "pockets/profile/profile_builder.h"

// When pockets are recognised by their edges, the sheet has the last word: a pocket whose region
// falls apart there is none, and one whose region isn't its outline gets another outline.

namespace {

constexpr int kNoLevel = -1;

/// Of the features around a region, the one with the lowest floor; null beside the base only.
FRUtilSheetFeature* LowestNeighbour(const FRRegion& region, const McPocketSheetMaps& maps) {
  FRUtilSheetFeature* lowest = nullptr;
  for (const FRFACE& face : region.GetNeighbourFaces()) {
    FRUtilSheetFeature* const* const owner = maps.FaceSheetFeatureMap.Find(face);
    if (!owner || !*owner) continue;
    const int level = (*owner)->GetFeatureLevel();
    if (level <= kNoLevel || level == kBaseLevel) continue;
    if (!lowest || level < lowest->GetFeatureLevel()) lowest = *owner;
  }
  return lowest;
}

void GiveAway(const FRRegion& region, McPocketClusterModel& model) {
  FRUtilSheetFeature* const taker = LowestNeighbour(region, model.SheetMaps);
  model.SheetModel->PassFaces(region.GetFaces(), taker);
  for (const FRFACE& face : region.GetFaces()) {
    model.SheetMaps.FaceSheetFeatureMap[face] = taker;
    if (!taker) continue;
    taker->AddFeatureFace(face);
    model.SheetModel->GetSuppressionModel()->SetFaceLevel(face, taker->GetFeatureLevel());
  }
}

/// The outline lies at the pocket's floor, its region on the sheet above all pockets.
bool IsOwnOutline(const FRUtilSheetFeature& feature, const FRMcPocketFeature& pocket, const FRUnitVector& axis) {
  const AFREntList<FRFACE>& faces = feature.GetFeatureFaces();
  const MOD_FACE outline = MOD_BODY(pocket.GetProfileSheetBody()).face();
  if (faces.Count() != 1 || outline.isNULL()) return false;
  const FRBox region = MOD_FACE(faces[0]).get_box(), own = outline.get_box();
  const FRVector way = region.low() - own.low(), wayOfHigh = region.high() - own.high();
  return (way - wayOfHigh).len() < FR_RESABS && (way * axis).len() < FR_RESABS;
}

}  // namespace

void McPocketProfileBuilder::DissolveSplitSheetFeatures(McPocketClusterModel& model) const {
  const FRMcPocketCluster::Features pockets = model.Cluster->GetFeatures();
  for (FRMcPocketFeature* pocket : pockets) {
    FRUtilSheetFeature* const feature = pocket ? pocket->GetSheetFeature() : nullptr;
    if (!feature) continue;
    AFRList<FRRegion*> regions;
    CreateRegions(feature->GetFeatureFaces(), regions);
    if (regions.Count() != 1) {
      for (const FRRegion* region : regions) GiveAway(*region, model);
      model.SheetMaps.SheetFeatures.Remove(feature);
      model.Cluster->RemoveFeature(pocket);
    }
    DeleteRegions(regions);
  }
}

void McPocketProfileBuilder::RebuildChangedProfiles(McPocketClusterModel& model) const {
  for (FRMcPocketFeature* pocket : model.Cluster->GetFeatures()) {
    FRUtilSheetFeature* const feature = pocket ? pocket->GetSheetFeature() : nullptr;
    if (!feature || IsOwnOutline(*feature, *pocket, AxisOf(*model.Cluster))) continue;
    model.SheetMaps.ExtendedSheetFeatures.AddUnique(feature);
    BuildExtendedFeatureProfile(*pocket, model.SheetMaps);
  }
}
