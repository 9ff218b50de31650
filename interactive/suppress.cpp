#include "foundation/guarded_call.h"
#include "fr/interactive.h"
#include "fr/suppression.h"
#include "fr/topology.h"
#include "interactive/removal.h"

namespace {

using Faces = AFREntList<FRFACE>;

FRVolumeFeature VolumeFeatureOf(const IfrFeature& feature, VOLUME_TYPE type) {
  Faces own = feature.GetCreatedShellFaces(), beside = feature.GetSupportEndFaces();
  own.AddUniqueList(feature.GetCreatedEndFaces());
  beside.AddUniqueList(feature.GetSupportShellFaces());
  return FRVolumeFeature(own, beside, VolumeTypeOf(type));
}

bool HasOwnFaces(const IfrFeature& feature) {
  return feature.GetCreatedShellFaces().Count() + feature.GetCreatedEndFaces().Count() > 0;
}

/// Copies of the faces, each as a sheet, to be compared when the faces have gone.
class FaceCopies {
 public:
  explicit FaceCopies(const Faces& faces) {
    for (const MOD_FACE face : faces) {
      m_sheets.push_back(face.make_sheet());
      m_copies.AddUnique(m_sheets.back().face());
    }
  }
  ~FaceCopies() {
    for (MOD_BODY& sheet : m_sheets) sheet.delete_body();
  }
  FaceCopies(const FaceCopies&) = delete;
  FaceCopies& operator=(const FaceCopies&) = delete;

  /// Whether each face bounds the solid, seen from the right side.
  bool Bound(const MOD_BODY& solid, VOLUME_TYPE type) const {
    FRVolumeFeature feature(m_copies, {}, VolumeTypeOf(type));
    return FRSuppressor().iValidateFeature(&feature, solid);
  }

 private:
  std::vector<MOD_BODY> m_sheets;
  Faces m_copies;
};

/// Removes the feature, and takes that back when more or other material changed than the feature's.
FROutcome SuppressChecked(MOD_BODY& body, const IfrFeature& feature, VOLUME_TYPE type) {
  FRVolumeFeature volume = VolumeFeatureOf(feature, type);
  const FaceCopies created(feature.GetCreatedFaces());
  MOD_BODY before = body.copy(), change;
  MilRollback rollback;
  rollback.SetMark(body);
  FROutcome outcome;
  if (!RemoveFeatureFaces(body, volume, &change)) {
    outcome = FRMsg::IFR_ERROR_boolean_failed;
  } else {
    if (change.isNULL()) InterAFRUtils::GetDelFaceFeatureSolid(before, body, type, change);
    if (!InterAFRUtils::ValidateSuppressionResult(feature.GetSolid(), change) || !created.Bound(change, type)) {
      outcome = FRMsg::IFR_ERROR_deletefaces_volume_check_failed;
      rollback.Rollback(body);
    }
  }
  rollback.DeleteMark(body);
  change.delete_body();
  before.delete_body();
  return outcome;
}

}  // namespace

FROutcome IfrSuppressor::SuppressExtrusionFeature(MOD_BODY& body, IfrExtrusionFeature& feature,
                                                  VOLUME_TYPE type) const {
  double sweep[3];
  feature.GetSweepDir(sweep);
  int needsCheck = 1;
  AnalyzeFeature(feature, type, FRUnitVector(sweep), needsCheck);
  return SuppressFeature(body, feature, type, needsCheck, 1);
}

FROutcome IfrSuppressor::SuppressRevolveFeature(MOD_BODY& body, IfrRevolveFeature& feature, VOLUME_TYPE type) const {
  return SuppressFeature(body, feature, type, 1, 0);
}

FROutcome IfrSuppressor::SuppressFeature(MOD_BODY& body, IfrFeature& feature, VOLUME_TYPE type, int check, int) const {
  if (!HasOwnFaces(feature)) return FRMsg::IFR_ERROR_boolean_failed;
  if (check) return SuppressChecked(body, feature, type);
  FRVolumeFeature volume = VolumeFeatureOf(feature, type);
  return RemoveFeatureFaces(body, volume, nullptr) ? FROutcome() : FRMsg::IFR_ERROR_boolean_failed;
}

FROutcome SuppressIfrExtrusionFeature(FRBODY body, IfrExtrusionFeature& feature, VOLUME_TYPE type) {
  return FRGuardedCall(FRMsg::IFR_ERROR_boolean_failed, [&] {
    MOD_BODY part(body);
    return IfrSuppressor().SuppressExtrusionFeature(part, feature, type);
  });
}

FROutcome SuppressIfrRevolveFeature(FRBODY body, IfrRevolveFeature& feature, VOLUME_TYPE type) {
  return FRGuardedCall(FRMsg::IFR_ERROR_boolean_failed, [&] {
    MOD_BODY part(body);
    return IfrSuppressor().SuppressRevolveFeature(part, feature, type);
  });
}

int SuppressIfrFeature(MOD_BODY& body, IfrFeature& feature, VOLUME_TYPE type, MOD_BODY& solid, int check) {
  FRVolumeFeature volume = VolumeFeatureOf(feature, type);
  MOD_BODY before = body.copy();
  MilRollback rollback;
  rollback.SetMark(body);
  int isDone = RemoveFeatureFaces(body, volume, &solid);
  if (isDone && solid.isNULL()) InterAFRUtils::GetDelFaceFeatureSolid(before, body, type, solid);
  if (isDone && check && !InterAFRUtils::ValidateSuppressionResult(feature.GetSolid(), solid)) {
    rollback.Rollback(body);
    isDone = 0;
  }
  rollback.DeleteMark(body);
  before.delete_body();
  return isDone;
}
