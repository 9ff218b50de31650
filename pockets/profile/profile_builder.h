#pragma once

#include "pockets/pool/pocket_util.h"
#include "pockets/profile/cluster_model.h"

/// Gives every pocket of a cluster its outline. Alone, a pocket is outlined by its own walls; the
/// pockets of a larger cluster are drawn on one sheet at the levels of their floors and taken away
/// one by one, which tells where each of them ends.
class McPocketProfileBuilder {
 public:
  explicit McPocketProfileBuilder(const FRMcPocketRecognitionOptions& options) : m_util(options) {}

  /// Also prunes the clusters. 0 for a null body.
  int BuildProfiles(const FRBODY& body, const AFRList<FRMcPocketCluster*>& clusters);

 private:
  using Limits = AFR_Lin_List;  // FRFaceWithLimits*
  using Pockets = FRMcPocketCluster::Features;
  using SheetFeatures = McPocketSheetModel::SheetFeatures;
  using Coedges = AFREntList<FRCOEDGE>;

  void BuildClusterProfile(FRMcPocketCluster* cluster);

  // ---- the outline of one pocket
  void BuildLocalProfile(FRMcPocketFeature& feature, McPocketSheetMaps& maps) const;
  int BuildShellEdgeProfile(FRMcPocketFeature& feature, McPocketSheetMaps& maps) const;
  int BuildDegenerateProfile(FRMcPocketFeature& feature, McPocketSheetMaps& maps) const;
  int BuildProfileByIntersection(FRMcPocketFeature& feature, Limits& limits, McPocketSheetMaps& maps) const;

  // ---- the common sheet of a cluster. A 0 ends the work on the cluster.
  double ExtentAlong(const FRUnitVector& axis) const { return (m_box % axis).length(); }
  void BuildClusterPlaneSheet(McPocketClusterModel& model) const;
  int BuildClusterSheetFeatures(McPocketClusterModel& model) const;
  int ImprintSweptProfiles(const Pockets& pockets, const FRVector& sweep, MOD_BODY& sheet, SheetFeatures& made) const;
  void ProjectProfiles(const Pockets& pockets, const FRVector& sweep, MOD_BODY& sheet, SheetFeatures& made) const;

  // ---- its levels, and what stands behind its corners and sides
  void BuildClusterSheetModel(McPocketClusterModel& model) const;
  void DissolveSplitSheetFeatures(McPocketClusterModel& model) const;
  void RebuildChangedProfiles(McPocketClusterModel& model) const;

  // ---- taking the pockets away
  void BuildClusterFinalProfiles(McPocketClusterModel& model) const;
  void BuildFinalProfile(FRUtilSheetFeature* feature, McPocketClusterModel& model) const;
  int CanBuildFinalProfile(FRUtilSheetFeature* feature, McPocketClusterModel& model) const;
  void ResolveSupportAndShellFaces(FRMcPocketFeature& pocket, McPocketClusterModel& model) const;
  void UpdateClusterAfterSuppression(FRUtilSheetFeature* suppressed, const Coedges& boundary,
                                     McPocketClusterModel& model) const;
  int BuildExtendedFeatureProfile(FRMcPocketFeature& pocket, const McPocketSheetMaps& maps) const;

  FRBox m_box;  // of the body
  const McPocketUtil m_util;
};
