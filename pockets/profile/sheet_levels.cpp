#include "pockets/model/clustering.h"
#include "pockets/profile/profile_builder.h"
#include "pockets/profile/sheet_maps.h"

// Each pocket's region on the cluster's sheet gets the level of the pocket's floor, counted from the
// deepest one up. That is the order in which the pockets are taken away.

namespace {

/// Floors in one plane are one level. A pocket without a floor has a level of its own.
bool AreOnOneFloor(const FRMcPocketFeature& a, const FRMcPocketFeature& b) {
  const FRFACE floorA = a.GetCreatedEndFaces()[0], floorB = b.GetCreatedEndFaces()[0];
  return !floorA.isNULL() && !floorB.isNULL() && MOD_FACE(floorB).geometry_is_same(floorA);
}

void AssignSheetLevels(const FRMcPocketCluster::Features& pockets) {
  FRMcPocketCluster::Features sorted;
  for (FRMcPocketFeature* pocket : pockets)
    if (pocket) sorted.Append(pocket);
  sorted.Sort(CompareFeaturesByDepth);

  int level = 0;
  const FRMcPocketFeature* before = nullptr;
  for (const FRMcPocketFeature* pocket : sorted) {
    if (before && !AreOnOneFloor(*before, *pocket)) ++level;
    if (FRUtilSheetFeature* const feature = pocket->GetSheetFeature()) feature->SetFeatureLevel(level);
    before = pocket;
  }
}

void MapSheetFeatures(const FRMcPocketCluster::Features& pockets, McPocketSheetMaps& maps) {
  for (FRMcPocketFeature* pocket : pockets)
    if (pocket && pocket->GetSheetFeature()) maps.SheetFeatureMap[pocket->GetSheetFeature()] = pocket;
  for (FRUtilSheetFeature* feature : maps.SheetFeatures)
    for (const FRFACE& face : feature->GetFeatureFaces()) maps.FaceSheetFeatureMap[face] = feature;
}

}  // namespace

void McPocketProfileBuilder::BuildClusterSheetModel(McPocketClusterModel& model) const {
  McPocketSheetMaps& maps = model.SheetMaps;
  AssignSheetLevels(model.Cluster->GetFeatures());
  model.SheetModel = std::make_unique<McPocketSheetModel>(m_util.Options.GetSimulatedSuppressionFlag());
  model.SheetModel->InitializeSheetSuppressionModel(maps.SheetBody, maps.SheetFeatures);

  MapSheetFeatures(model.Cluster->GetFeatures(), maps);
  const FRUnitVector axis = AxisOf(*model.Cluster);
  MapSheetVertices(axis, maps);
  MapSheetEdges(axis, maps);
  if (m_util.Options.GetEdgeRecognitionFlag() != 1) return;
  DissolveSplitSheetFeatures(model);
  RebuildChangedProfiles(model);
}
