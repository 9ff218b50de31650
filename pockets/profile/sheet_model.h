#pragma once

#include <limits>
#include <memory>
#include <unordered_map>
#include <unordered_set>

#include "fr/suppression.h"

/// The level of the sheet around all pockets, above every floor.
constexpr int kBaseLevel = std::numeric_limits<int>::max();

/// Takes sheet features away from a sheet, each into the region of the next higher level beside it:
/// on paper, by passing faces from feature to feature, or on the sheet itself.
///
/// The sheet features belong to others.
class McPocketSheetModel {
 public:
  using SheetFeatures = AFRList<FRUtilSheetFeature*>;

  /// `simulated`: on paper.
  explicit McPocketSheetModel(int simulated) : m_simulated(simulated) {}

  FRSheetSuppressionModel* InitializeSheetSuppressionModel(const MOD_BODY& sheet, const SheetFeatures& features);
  FRSheetSuppressionModel* GetSuppressionModel() const { return m_model; }
  /// 0, with the feature as it was, when nothing can take it in. On paper only the feature counts.
  int SuppressFeature(FRSheetSuppressionModel* model, FRUtilSheetFeature* feature,
                      const FRSheetSuppressorControls* controls);
  /// The features that can take this one in: those that hang together at the lowest level above it
  /// beside its outer boundary, or at its own level when there is no higher one.
  const SheetFeatures& GetMergeTargets(const FRUtilSheetFeature* feature);

  /// Tells whose faces these are from now on; null for nobody's. A feature that is deleted has to
  /// pass its faces on first.
  void PassFaces(const AFREntList<FRFACE>& faces, FRUtilSheetFeature* owner);

  // Of the last suppression: the features that took faces in, and those that are gone. On paper
  // the suppressed one comes first among these; on the sheet it isn't listed.
  SheetFeatures& GetMergedFeatures();
  SheetFeatures& GetDeletedFeatures();

 private:
  using Faces = AFREntList<FRFACE>;

  Faces NeighbourFaces(const FRUtilSheetFeature& feature) const;
  int SuppressOnSheet(FRSheetSuppressionModel* model, FRUtilSheetFeature* feature,
                      const FRSheetSuppressorControls* controls);
  void DropJoinedFaces();
  void CollectConnectedFacesAtLevel(const FRFACE& seed, Faces& region) const;
  void CollectFeaturesOfFaces(const Faces& faces, SheetFeatures& features) const;
  void ReassignSuppressedFaces(const FRUtilSheetFeature& feature);
  void MergeTargetFaces(const FRUtilSheetFeature& feature);
  void RecordDeletedFeatures(FRUtilSheetFeature* feature);
  FRUtilSheetFeature* OwnerOf(const FRFACE& face) const;
  int CountStanding(int level) const;

  int m_simulated;
  FRSheetSuppressor m_suppressor;                         // on the sheet
  std::unique_ptr<FRSheetSuppressionModel> m_paperModel;  // on paper
  FRSheetSuppressionModel* m_model = nullptr;             // the one of the two that is in use
  SheetFeatures m_merged, m_deleted, m_targets;
  FRMap<FRFACE, FRUtilSheetFeature*> m_owners;
  std::unordered_map<int, std::unordered_set<const FRUtilSheetFeature*>> m_standing;  // by level; on paper only
};
