#pragma once

#include "fr/pockets/sheet_feature.h"
#include "pockets/pool/pocket_util.h"
#include "pockets/setup/visible_groups.h"

struct McPocketSetupClusterModel;

/// Turns the sheets of a view into one cluster of pockets: one by one, children first, each
/// becomes a feature and is then taken away, so that the next one sees its floor closed.
class McPocketSetupRecognizer {
 public:
  explicit McPocketSetupRecognizer(const FRMcPocketRecognitionOptions& options) : m_util(options) {}

  /// Always 1, and always adds a cluster. Prunes the whole list.
  int CreateCluster(const AFRList<McPocketSheetFeature*>& sheets, McPocketVisibilityModel& view,
                    AFRList<FRMcPocketCluster*>& clusters);

 private:
  void CreateLevels(McPocketSetupClusterModel& model) const;
  void AddOuterLevel(McPocketSetupClusterModel& model) const;
  void ProcessLevel(FRUtilSheetFeature* level, McPocketSetupClusterModel& model) const;
  void MergeSuppressedSheets(const FRUtilSheetFeature* level, McPocketSetupClusterModel& model) const;

  // ---- one feature
  int CreateFeature(FRUtilSheetFeature* level, McPocketSetupClusterModel& model) const;
  void SetEndFaces(const McPocketSheetFeature& sheet, FRMcPocketFeature& feature) const;
  void SetSupportFaces(FRUtilSheetFeature* level, const McPocketSetupClusterModel& model,
                       FRMcPocketFeature& feature) const;
  void SetFillets(const McPocketSheetFeature& sheet, FRMcPocketFeature& feature) const;
  void SetShellFaces(const FRUtilSheetFeature& level, const McPocketSheetFeature& sheet,
                     FRMcPocketFeature& feature) const;
  void SetBottomAxialPoint(const McPocketSheetFeature& sheet, FRMcPocketFeature& feature) const;
  void CreateProfileSheetBody(const FRUtilSheetFeature& level, FRMcPocketFeature& feature) const;

  const McPocketUtil m_util;  // the hole test goes by the caller's options
};
