#include "foundation/guarded_call.h"
#include "fr/interactive.h"
#include "interactive/suppression_steps.h"
#include "suppression/undo_mark.h"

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

FROutcome IfrSuppressor::SuppressFeature(MOD_BODY& body, IfrFeature& feature, VOLUME_TYPE type, int check,
                                         int unused) const {
  FRVolumeFeature volume = CreateVolumeFeature(feature, type, unused);
  if (volume.GetFeatureFaces().Count() == 0) return FRMsg::IFR_ERROR_boolean_failed;
  MODENT_LIST sheets;
  if (check) CreateFaceSheets(feature.GetCreatedFaces(), sheets);
  FROutcome outcome;
  MOD_BODY change;
  {
    FRUndoMark attempt(body);
    if (!SuppressVolumeFeature(body, volume, change, check, 1))
      outcome = FRMsg::IFR_ERROR_boolean_failed;
    else if (check &&
             !(PerformVolumeCheck(feature.GetSolid(), change) && PerformCreatedFaceCheck(change, sheets, type)))
      outcome = FRMsg::IFR_ERROR_deletefaces_volume_check_failed;
    else
      attempt.Keep();
  }
  DeleteSheetBodies(sheets);
  change.delete_body();
  return outcome;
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
  const SuppressionSteps steps;
  FRVolumeFeature volume = steps.CreateVolumeFeature(feature, type, 0);
  FRUndoMark attempt(body);
  if (!steps.SuppressVolumeFeature(body, volume, solid, 1, 1)) return 0;
  return (!check || InterAFRUtils::ValidateSuppressionResult(feature.GetSolid(), solid)) && attempt.Keep();
}
