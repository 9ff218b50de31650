#pragma once

#include "fr/pockets/sheet_feature.h"
#include "pockets/pool/pocket_util.h"
#include "pockets/setup/sheet_region.h"

/// Looks at faces along the set-up direction of the options and turns what shows into levels.
class McPocketSheetRecognizer {
 public:
  explicit McPocketSheetRecognizer(const FRMcPocketRecognitionOptions& options) : m_options(options) {}
  /// Takes the marks of fillets off the body.
  ~McPocketSheetRecognizer();
  McPocketSheetRecognizer(const McPocketSheetRecognizer&) = delete;
  McPocketSheetRecognizer& operator=(const McPocketSheetRecognizer&) = delete;

  /// 1 when anything shows. Sheets and view are the caller's, also after a 0.
  int Recognize(const FRBODY& body, const AFREntList<FRFACE>& faces, AFRList<McPocketSheetFeature*>& sheets,
                std::unique_ptr<McPocketVisibilityModel>& view);

 private:
  using FaceGroups = AFRList<McPocketVisibleFaceGroup*>;
  using EdgeGroups = AFRList<McPocketVisibleEdgeGroup*>;
  using Sheets = AFRList<McPocketSheetFeature*>;

  std::unique_ptr<McPocketVisibilityModel> CreateVisibilityModel(const AFREntList<FRFACE>& faces) const;
  void TagFillets(const FaceGroups& groups) const;
  void RecognizeSheets(const McPocketVisibilityModel& view, Sheets& sheets);
  void ProcessLevelRegion(McPocketSheetRegion& region, Sheets& sheets);
  void ProcessInnerBoundaries(const McPocketSheetRegion& region, Sheets& sheets);

  // ---- what borders a region; each step builds on those before it
  void CollectFloorFilletGroups(McPocketSheetRegion& region) const;
  void ComputeOuterBoundary(McPocketSheetRegion& region) const;
  void CollectWallEdgeGroups(McPocketSheetRegion& region) const;
  void CollectSupportGroups(McPocketSheetRegion& region) const;
  void CollectSharedEndFaces(McPocketSheetRegion& region) const;
  bool IsRaisedBoundary(const McPocketSheetRegion& region) const;

  void ClassifyAdjacentGroups(const EdgeGroups& edges, FaceGroups& others, FaceGroups& fillets) const;
  EdgeGroups EdgeGroupsOf(const FRBoundary& boundary) const;

  const FRMcPocketRecognitionOptions m_options;
  const McPocketUtil m_util;  // with default options: fillets are found by their marks, whatever the host set
  MOD_BODY m_body;
  FaceGroups m_processed;  // stand as raised areas inside levels already
};
