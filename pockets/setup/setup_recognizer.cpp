/*
 * Turns the sheets of a view into one cluster, working through them in the order given. Each sheet
 * gets a level on the reference sheet, and a suppression model is built over these levels and the
 * outer one. A sheet that hasn't been absorbed when its turn comes is tried as a feature; unless
 * it is raised, its level is then suppressed. Other levels that go with it hand their floors to
 * the level that took them in and get no turn of their own.
 */
#include "pockets/setup/setup_recognizer.h"

#include "pockets/setup/setup_cluster_model.h"
#include "pockets/setup/sheet_builder.h"
#include "pockets/setup/view.h"

namespace {

/// Numbers the depths from the deepest one up. Steps within the tolerance don't count, however many.
FRMap<McPocketSheetFeature*, int> ComputeDepthLevels(AFRList<McPocketSheetFeature*> sheets) {
  FRMap<McPocketSheetFeature*, int> levels;
  // Sorts a copy, so the caller's processing order stays. Depths 30, 20, 20 and 5 get the levels
  // 0, 1, 1 and 2.
  sheets.Sort(CompareSheetsByDepth);
  int level = 0;
  const McPocketSheetFeature* previous = nullptr;
  for (McPocketSheetFeature* sheet : sheets) {
    if (previous && std::fabs(sheet->Depth - previous->Depth) > FR_RESABS) ++level;
    levels[sheet] = level;
    previous = sheet;
  }
  return levels;
}

void MergeSheets(McPocketSheetFeature& target, const McPocketSheetFeature& other) {
  // A raised sheet neither gives nor takes groups, so its top doesn't become part of another
  // pocket's floor.
  if (target.Kind == kRaised || other.Kind == kRaised) return;
  target.FloorGroups.AddList(other.FloorGroups);
  target.SupportGroups.AddList(other.SupportGroups);
}

}  // namespace

int McPocketSetupRecognizer::CreateCluster(const AFRList<McPocketSheetFeature*>& sheets, McPocketVisibilityModel& view,
                                           AFRList<FRMcPocketCluster*>& clusters) {
  McPocketSetupClusterModel model;
  model.Cluster = new FRMcPocketCluster;
  clusters.Append(model.Cluster);
  // Merging removes entries from `RemainingSheets` while the loop below walks `Sheets`, so the
  // list being walked stays unchanged.
  model.Sheets = model.RemainingSheets = sheets;
  model.VisibilityModel = &view;
  CreateLevels(model);
  AddOuterLevel(model);
  model.SheetModel = std::make_unique<McPocketSheetModel>(m_util.Options.GetSimulatedSuppressionFlag());
  // Both steps that fill the levels have to come before this.
  model.SheetModel->InitializeSheetSuppressionModel(view.ReferenceSheet, model.Levels);
  for (McPocketSheetFeature* sheet : model.Sheets)
    if (model.RemainingSheets.Contains(sheet)) ProcessLevel(sheet->LevelRecord.get(), model);
  m_util.PruneClusters(clusters);
  return 1;
}

/// Gives each sheet its level, with the regions of its floor and of the blends around that.
void McPocketSetupRecognizer::CreateLevels(McPocketSetupClusterModel& model) const {
  FRMap<McPocketSheetFeature*, int> depths = ComputeDepthLevels(model.Sheets);
  for (McPocketSheetFeature* sheet : model.Sheets) {
    // A copy: the blends belong to the level's regions but must stay out of the floor groups,
    // which become end faces.
    AFRList<McPocketVisibleFaceGroup*> groups = sheet->FloorGroups;
    groups.AddList(sheet->FloorFilletGroups);
    AFREntList<FRFACE> regions;
    MergeFaceLists(groups, regions);
    sheet->LevelRecord = std::make_unique<FRUtilSheetFeature>();
    sheet->LevelRecord->SetFeatureLevel(depths[sheet]);
    sheet->LevelRecord->SetFeatureFaces(regions);
    model.Levels.Append(sheet->LevelRecord.get());
    model.LevelSheets[sheet->LevelRecord.get()] = sheet;
  }
}

void McPocketSetupRecognizer::AddOuterLevel(McPocketSetupClusterModel& model) const {
  const MOD_FACE outer = RegionAround(model.VisibilityModel->ReferenceSheet);
  if (outer.isNULL()) return;
  model.OuterLevel = std::make_unique<FRUtilSheetFeature>();
  model.OuterLevel->AddFeatureFace(outer);
  model.OuterLevel->SetFeatureLevel(kBaseLevel);
  // It gets no entry in `LevelSheets`, so SheetOf gives null for it.
  model.Levels.Append(model.OuterLevel.get());
}

/// The level goes also when it gave no feature. What rises inside a level goes with that one.
void McPocketSetupRecognizer::ProcessLevel(FRUtilSheetFeature* level, McPocketSetupClusterModel& model) const {
  // Comes before the suppression, while the level's regions still have the outline that the
  // feature is read from.
  CreateFeature(level, model);
  if (model.SheetOf(level)->Kind == kRaised) return;
  const FRSheetSuppressorControls controls;
  McPocketSheetModel& sheets = *model.SheetModel;
  if (sheets.SuppressFeature(sheets.GetSuppressionModel(), level, &controls)) MergeSuppressedSheets(level, model);
}

/// Levels that went together with this one hand their floors to the one that took them in.
void McPocketSetupRecognizer::MergeSuppressedSheets(const FRUtilSheetFeature* level,
                                                    McPocketSetupClusterModel& model) const {
  FRUtilSheetFeature* const first = model.SheetModel->GetMergedFeatures()[0];
  McPocketSheetFeature* const target = model.SheetOf(first);  // none for the outer level
  if (!target) return;
  for (FRUtilSheetFeature* gone : model.SheetModel->GetDeletedFeatures()) {
    McPocketSheetFeature* const sheet = model.SheetOf(gone);
    // This level has had its turn, and the one that took it in can't merge with itself.
    if (gone == level || gone == first || !sheet) continue;
    MergeSheets(*target, *sheet);
    // Raised sheets leave the list too, though they handed over nothing.
    model.RemainingSheets.Remove(sheet);
  }
}
