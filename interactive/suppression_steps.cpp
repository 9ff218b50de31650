#include "interactive/suppression_steps.h"

#include "foundation/entity_lists.h"
#include "fr/interactive/utils.h"
#include "fr/suppression.h"
#include "fr/topology.h"
#include "modeler/healing/changes/removal_volume.h"

FRVolumeFeature IfrSuppressor::CreateVolumeFeature(const IfrFeature& feature, VOLUME_TYPE type, int) const {
  AFREntList<FRFACE> own = feature.GetCreatedShellFaces(), beside = feature.GetSupportEndFaces();
  own.AddUniqueList(feature.GetCreatedEndFaces());
  beside.AddUniqueList(feature.GetSupportShellFaces());
  return FRVolumeFeature(own, beside, VolumeTypeOf(type));
}

/// The volume follows from the borders around the gap: a Boolean of the two bodies would take seconds on real parts.
int IfrSuppressor::SuppressVolumeFeature(MOD_BODY& body, FRVolumeFeature& volume, MOD_BODY& solid, int wantsSolid,
                                         int isFirst) const {
  const MODENT_LIST faces = EntitiesOf(volume.GetFeatureFaces());
  const RemovalVolume change(faces);
  FRDeleteFacesControls controls;
  controls.LoopIndependentHealingFlag = 1;
  int isGone = isFirst && FRSuppressor().DeleteFaces(body, &volume, controls);
  if (!isGone && FRRegion(volume.GetFeatureFaces()).GetOuterLoops().Count() > 1) {
    controls.LoopIndependentHealingFlag = 0;
    isGone = FRSuppressor().DeleteFaces(body, &volume, controls);
  }
  const bool fills = volume.GetVolumeType() == FRVolumeType::depression;
  if (isGone && wantsSolid && fills == (change.Gained() > 0)) solid = change.Make(Crossing::allowed);
  return isGone;
}

void IfrSuppressor::CreateFaceSheets(const AFREntList<FRFACE>& faces, MODENT_LIST& sheets) const {
  for (const MOD_FACE face : faces) sheets.push(face.make_sheet());
}

void IfrSuppressor::DeleteSheetBodies(MODENT_LIST& sheets) const {
  for (MOD_BODY sheet : sheets) sheet.delete_body();
  sheets.clear();
}

int IfrSuppressor::PerformVolumeCheck(const MOD_BODY& feature, const MOD_BODY& change) const {
  return InterAFRUtils::ValidateSuppressionResult(feature, change);
}

int IfrSuppressor::PerformCreatedFaceCheck(const MOD_BODY& change, const MODENT_LIST& sheets, VOLUME_TYPE type) const {
  AFREntList<FRFACE> faces;
  for (const MOD_BODY sheet : sheets)
    if (!sheet.face().isNULL()) faces.AddUnique(sheet.face());
  FRVolumeFeature created(faces, {}, VolumeTypeOf(type));
  return FRSuppressor().iValidateFeature(&created, change);
}

int IfrSuppressor::ValidateSuppressionResult(MOD_BODY& body, const MOD_BODY& before, const MOD_BODY& feature,
                                             MOD_BODY& change, const MODENT_LIST& sheets, VOLUME_TYPE type) const {
  MODENT_LIST pieces;
  if (change.isNULL()) InterAFRUtils::GetDelFaceFeatureSolid(before, body, type, change, &pieces);
  if (PerformVolumeCheck(feature, change) && PerformCreatedFaceCheck(change, sheets, type)) return 1;
  PutBackSolid(body, change, type);
  PutBackSolidBodies(body, pieces, type);
  DeleteSheetBodies(pieces);
  return 0;
}

int IfrSuppressor::PutBackSolid(MOD_BODY& body, const MOD_BODY& solid, VOLUME_TYPE type) const {
  if (body.isNULL() || solid.isNULL() || type == FEA_UNDECIDED) return 0;
  MOD_BODY tool = solid.copy();
  const int isBack = type == FEA_DEPRESSION ? body.subtract(tool) : body.unite(tool);
  tool.delete_body();
  return isBack;
}

void IfrSuppressor::PutBackSolidBodies(MOD_BODY& body, MODENT_LIST& solids, VOLUME_TYPE type) const {
  for (const MOD_BODY solid : solids) PutBackSolid(body, solid, type);
}

int IfrSuppressor::CreateSolid(const MOD_BODY&, FRVolumeFeature&, MOD_BODY&) const {
  return 0;
}
