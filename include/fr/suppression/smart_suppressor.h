#pragma once

#include <memory>

#include "fr/suppression/controls.h"
#include "fr/topology/volume_feature.h"

struct FRSmartRun;

/// How far the boundary of a face turns along a hole.
struct FRExternalAngle {
  MOD_COEDGE start, end;
  double totalAngle = 0;
};

/// External angles by face.
class FR_API FRSuppressionContext {
 public:
  void SetExternalAngle(const MOD_FACE& face, const FRExternalAngle& angle) { m_angles[face] = angle; }
  /// 0, with `angle` untouched, for a face without one.
  int GetExternalAngle(const MOD_FACE& face, FRExternalAngle& angle) const;

 private:
  MILMap<FRFACE, FRExternalAngle> m_angles;
};

/// Closes the hole that a feature leaves by extending the surfaces and edges around it until
/// they meet. One run at a time; each leaves its lists for the caller to read.
class FR_API FRSmartSuppressor {
 public:
  FRSmartSuppressor();
  ~FRSmartSuppressor();

  /// 0 leaves the body as it was. A solid that was made stays the caller's either way.
  int SuppressFeature(const MOD_BODY& body, FRVolumeFeature* feature, const FRSmartSuppressorControls& controls,
                      MOD_BODY& solid);
  /// The feature's solid alone; the body stays.
  int CreateSolidFromFaces(const MOD_BODY& body, FRVolumeFeature* feature, const FRSmartSuppressorControls& controls,
                           MOD_BODY& solid);
  /// Covers the mouth of a feature with surfaces spanned across its border.
  int SuppressFeatureByPatching(const MOD_BODY& body, FRVolumeFeature* feature, MOD_BODY* unused = nullptr);

  /// Forgets the last run. A caller that drives the steps below calls this first.
  void Init();
  int MergeInnerFaces(const MOD_BODY& body, const AFREntList<FRFACE>& faces, AFREntList<FRFACE>& covers, int perGroup);
  int MergeCreatedFaces(const MOD_BODY& body);

  const FRVolumeFeature* GetVolumeFeature() const;
  const FRSmartSuppressorControls& GetSmartSuppressionControls() const;
  /// Made in place of the feature's faces, as far as they still exist.
  const AFREntList<FRFACE>& GetCreatedFaces() const;
  /// The faces around the holes.
  const AFREntList<FRFACE>& GetBaseFaces() const;

 private:
  /// Whether only two edges of the border meet at each of its vertices.
  int HasSimpleBoundary(const AFREntList<FRFACE>& faces, int& simple);
  int DeleteFaces(const MOD_BODY& body, const AFREntList<FRFACE>& faces);
  int SetExternalEdgeGeometry();
  int SetGeometryAfterMerging(const MOD_BODY& body, int simpleBoundary);

  std::unique_ptr<FRSmartRun> m_run;
};
