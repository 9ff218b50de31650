#pragma once

#include "fr/pockets/cluster.h"
#include "pockets/profile/sheet_model.h"
#include "pockets/setup/visible_groups.h"

class McPocketSheetFeature;

/// What the recognizer works on while it turns the sheets of a view into the pockets of one cluster.
struct McPocketSetupClusterModel {
  FRMcPocketCluster* Cluster = nullptr;                    // the caller's
  std::unique_ptr<McPocketSheetModel> SheetModel;          // the levels on the reference sheet
  AFRList<FRUtilSheetFeature*> Levels;                     // of the sheets, then the outer one
  AFRList<McPocketSheetFeature*> Sheets, RemainingSheets;  // all, and those that no other has absorbed
  const McPocketVisibilityModel* VisibilityModel = nullptr;
  FRMap<FRUtilSheetFeature*, McPocketSheetFeature*> LevelSheets;
  std::unique_ptr<FRUtilSheetFeature> OuterLevel;  // the plane around the body

  McPocketSheetFeature* SheetOf(FRUtilSheetFeature* level) const {
    McPocketSheetFeature* const* const sheet = LevelSheets.Find(level);
    return sheet ? *sheet : nullptr;
  }
};
