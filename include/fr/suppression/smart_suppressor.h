#pragma once

#include <memory>

#include "fr/suppression/controls.h"
#include "fr/topology/volume_feature.h"

struct FRSmartRun;

/// Closes the hole that a feature leaves by extending the surfaces and edges around it until
/// they meet. One run at a time; each leaves its lists for the caller to read.
class FR_API FRSmartSuppressor {
 public:
  FRSmartSuppressor();
  FRSmartSuppressor(const FRSmartSuppressor& other);
  FRSmartSuppressor& operator=(const FRSmartSuppressor& other);
  ~FRSmartSuppressor();

  /// 0 leaves the body as it was. A solid that was made stays the caller's either way.
  int SuppressFeature(const MOD_BODY& body, FRVolumeFeature* feature, const FRSmartSuppressorControls& controls,
                      MOD_BODY& solid);
  /// The feature's solid alone; the body stays.
  int CreateSolidFromFaces(const MOD_BODY& body, FRVolumeFeature* feature, const FRSmartSuppressorControls& controls,
                           MOD_BODY& solid);
  /// Covers the mouth of a feature with surfaces spanned across its border.
  int SuppressFeatureByPatching(const MOD_BODY& body, FRVolumeFeature* feature, MOD_BODY* unused = nullptr);

  // The steps of a removal, for callers that do more between them: under a mark of their own,
  // in this order, and with a rollback when one answers 0.

  /// Forgets the last run.
  void Init();
  /// Puts new faces, which continue the surfaces around them, in the place of these.
  int DeleteFaces(const MOD_BODY& body, const AFREntList<FRFACE>& faces);
  /// Gives the edges around the holes the curves along which they run on.
  int SetExternalEdgeGeometry();
  /// Lets the faces around the holes take in the new ones.
  int MergeCreatedFaces(const MOD_BODY& body);
  /// Fits all that was touched together.
  int SetGeometryAfterMerging(const MOD_BODY& body);

  /// Replaces faces by covers over their border loops: one for all, or one for each group of
  /// faces that hang together.
  int MergeInnerFaces(const MOD_BODY& body, const AFREntList<FRFACE>& faces, AFREntList<FRFACE>& covers, int perGroup);

  /// Null: nothing is written.
  void* GetDebugFile() const { return nullptr; }
  const FRVolumeFeature* GetVolumeFeature() const;
  const FRSmartSuppressorControls& GetSmartSuppressionControls() const;
  /// Made in place of the feature's faces, as far as they still exist.
  const AFREntList<FRFACE>& GetCreatedFaces() const;
  /// The faces around the holes.
  const AFREntList<FRFACE>& GetBaseFaces() const;

 private:
  std::unique_ptr<FRSmartRun> m_run;
};
