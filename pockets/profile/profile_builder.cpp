/*
 * Takes the clusters through their outlines: each pocket by itself, then, in a larger cluster, the
 * common sheet, its model and the final profiles, each step building on the one before. The part's
 * box is set first because the extents come from it. A step that gives 0 ends the work on that
 * cluster only, and pruning still follows.
 */
#include "pockets/profile/profile_builder.h"

int McPocketProfileBuilder::BuildProfiles(const FRBODY& body, const AFRList<FRMcPocketCluster*>& clusters) {
  if (body.isNULL()) return 0;
  m_box = MOD_BODY(body).get_box();
  for (FRMcPocketCluster* cluster : clusters) {
    if (cluster) BuildClusterProfile(cluster);
  }
  m_util.PruneClusters(clusters);
  return 1;
}

void McPocketProfileBuilder::BuildClusterProfile(FRMcPocketCluster* cluster) {
  McPocketClusterModel model;
  model.Cluster = cluster;
  const FRMcPocketCluster::Features features = cluster->GetFeatures();
  for (FRMcPocketFeature* feature : features) {
    if (!feature || feature->GetType() == FRMcFeatureType::CornerThrough) continue;
    BuildLocalProfile(*feature, model.SheetMaps);
    if (!afr_notify_application(FRMsg::FRMCPOCKET_LOCAL_PROFILE_DONE, feature)) return;
  }
  // Counts skipped entries too: one pocket beside a CornerThrough makes 2 and goes on to the
  // sheet.
  if (features.Count() == 1) return;

  BuildClusterPlaneSheet(model);
  if (!BuildClusterSheetFeatures(model)) return;
  BuildClusterSheetModel(model);
  if (!afr_notify_application(FRMsg::FRMCPOCKET_SHEET_MODEL_DONE, &model.SheetMaps)) return;
  BuildClusterFinalProfiles(model);
}

/// A pocket that would merge into another one can be outlined; one that would merge into the sheet
/// around them all needs faces that it rests on.
int McPocketProfileBuilder::CanBuildFinalProfile(FRUtilSheetFeature* feature, McPocketClusterModel& model) const {
  if (!feature || !model.Cluster || !model.SheetModel) return 0;
  const McPocketSheetModel::SheetFeatures& targets = model.SheetModel->GetMergeTargets(feature);
  if (targets.Count() > 0 && targets[0]->GetFeatureLevel() != kBaseLevel) return 1;

  // Either the entry or the pocket in it may be null. With 0, BuildFinalProfile leaves the feature
  // on the sheet.
  FRMcPocketFeature* const* const pocket = model.SheetMaps.SheetFeatureMap.Find(feature);
  return pocket && *pocket && (*pocket)->GetSharedEndFaces2().Count() > 0;
}
