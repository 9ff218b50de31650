#pragma once

#include <memory>
#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

// Removes features from a sheet whose faces lie at levels. A feature goes by being lifted to
// the level of faces beside it, which then take it in.

/// A sheet and the levels of its faces; -1 for a face without one.
class FR_API FRSheetSuppressionModel {
 public:
  using Levels = FRMap<FRFACE, int>;

  FRSheetSuppressionModel(const FRBODY& body, const Levels& levels) : m_body(body), m_levels(levels) {}
  const FRBODY& GetBody() const { return m_body; }
  int GetFaceLevel(const MOD_FACE& face) const;
  void SetFaceLevel(const MOD_FACE& face, int level);
  void RemoveFaceLevel(const MOD_FACE& face);

 private:
  const FRBODY m_body;
  Levels m_levels;
};

class FR_API FRUtilSheetFeature {
 public:
  void AddFeatureFace(const FRFACE& face) { m_faces.AddUnique(face); }
  void SetFeatureFaces(const AFREntList<FRFACE>& faces) { m_faces = faces; }
  const AFREntList<FRFACE>& GetFeatureFaces() const { return m_faces; }
  int GetFeatureLevel() const { return m_level; }
  void SetFeatureLevel(int level) { m_level = level; }
  /// Whether its suppression was tried.
  int IsSuppressed() const { return m_suppressed; }
  void SetSuppressed(int suppressed) { m_suppressed = suppressed; }

 private:
  friend class McPocketSheetModel;
  /// Puts these before the others.
  void PutFeatureFacesFirst(const AFREntList<FRFACE>& faces) {
    m_faces.RemoveList(faces);
    for (int i = faces.Count() - 1; i >= 0; --i) m_faces.Insert(faces[i], 0);
  }

  AFREntList<FRFACE> m_faces;
  int m_level = -1;
  int m_suppressed = 0;
};

/// To which level a face is lifted.
enum class FRSheetSuppressionType {
  None = 0,          // refuses
  LowestAbove = 1,   // of the levels beside it
  HighestAbove = 2,  // of the levels beside it
  GivenLevel = 3,
};

class FR_API FRSheetSuppressorControls {
 public:
  /// 0 lifts the feature but leaves its faces.
  int GetMergeCreatedFacesFlag() const { return m_mergeCreatedFaces; }
  void SetMergeCreatedFacesFlag(int merge) { m_mergeCreatedFaces = merge; }
  FRSheetSuppressionType GetSuppressionType() const { return m_type; }
  void SetSuppressionType(FRSheetSuppressionType type) { m_type = type; }
  int GetSuppressionLevel() const { return m_level; }
  void SetSuppressionLevel(int level) { m_level = level; }

 private:
  int m_mergeCreatedFaces = 1;
  FRSheetSuppressionType m_type = FRSheetSuppressionType::LowestAbove;
  int m_level = -1;
};

/// A copy works on the same model.
class FR_API FRSheetSuppressor {
 public:
  /// The model stays the suppressor's, and lives until the next one is made.
  FRSheetSuppressionModel* InitializeSheetSuppressionModel(const MOD_BODY& sheet,
                                                           const AFRList<FRUtilSheetFeature*>& features);
  /// 0, with the sheet and its levels as they were, when the feature can't be taken in.
  /// Without controls those of the last call count.
  int SuppressFeature(FRSheetSuppressionModel* model, FRUtilSheetFeature* feature,
                      const FRSheetSuppressorControls* controls);

  FRSheetSuppressionModel* GetSuppressionModel() const { return m_model.get(); }
  const FRSheetSuppressorControls& GetSheetSuppressionControls() const { return m_controls; }
  // Of the last call: what is left of the faces made for the feature, faces beside it, those
  // that took it in, and those that are gone.
  const AFREntList<FRFACE>& GetCreatedFaces() const { return m_createdFaces; }
  const AFREntList<FRFACE>& GetBaseFaces() const { return m_baseFaces; }
  const AFREntList<FRFACE>& GetMergedFaces() const { return m_mergedFaces; }
  const AFREntList<FRFACE>& GetDeletedFaces() const { return m_deletedFaces; }

  /// Nothing is written.
  void SetDebugFile(const char*) {}
  void* GetDebugFile() const { return nullptr; }

  /// Lets each created face be taken in by neighbours of its level; 0 when there are none.
  int MergeCreatedFaces();

 private:
  int Attempt(const FRUtilSheetFeature& feature);
  void ForgetLevel(const MOD_FACE& face);
  void RestoreLevels();
  int DeleteFaces(const FRUtilSheetFeature& feature);
  int CollectNeighbours(const MOD_FACE& cover);
  void RaiseLevel(const MOD_FACE& face);
  int MergeAcross(const MOD_COEDGE& coedge);
  void RemoveSlits();
  int SetGeometryAfterMerging();

  std::shared_ptr<FRSheetSuppressionModel> m_model;
  FRSheetSuppressorControls m_controls;
  AFREntList<FRFACE> m_createdFaces, m_baseFaces, m_mergedFaces, m_deletedFaces;
  AFREntList<FREDGE> m_sideEdges;  // that end at the feature
  std::vector<std::pair<MOD_FACE, int>> m_formerLevels;
};
