/*
 * Has fillets and chamfers recognized, attaches them to their faces, and later removes them again.
 * A value on each feature tells those made here from the host's. Everything depends on the same
 * switch, so it must not change between marking and deleting, or the marks stay.
 */
#include "afr/session/fillet_marks.h"

#include "foundation/entity_lists.h"
#include "fr/cfl.h"

namespace {

AFREntList<FRFACE> AsFaces(const MODENT_LIST& entities) {
  AFREntList<FRFACE> faces;
  for (const MOD_FACE face : entities) faces.AddUnique(face);
  return faces;
}

constexpr char kIsOfRecognition[] = "AfrFillet";

/// Faces that the host marked keep its marks, and its features.
void MarkForRecognition(const AFRList<CflFeature*>& features) {
  for (CflFeature* feature : features) {
    if (QueryCflFeatureFaceAttrib(MOD_FACE(feature->GetFeatureData()->GetFace()))) {
      // A feature that isn't attached has no other owner, so it is deleted here.
      delete feature;
      continue;
    }
    feature->GetAttrib()->AddValue(kIsOfRecognition, 1);
    CflAttachFeatureFaceAttrib(feature);
  }
}

bool IsOfRecognition(CflFeature* feature) {
  int isOne = 0;
  return feature && feature->GetAttrib()->GetValue(kIsOfRecognition, isOne) && isOne;
}

}  // namespace

void MarkFillets(const MOD_BODY& body) {
  if (!afr_controls::m_bFilletedFeature) return;
  AFRList<CflFeature*> features;
  CflRecognizeFilletsAndChamfers(body, features);
  MarkForRecognition(features);
}

void MarkFilletsAround(const MODENT_LIST& entities) {
  if (!afr_controls::m_bFilletedFeature) return;
  AFREntList<FRFACE> faces = AsFaces(entities);
  AFRList<CflFeature*> features;
  CflRecognizeFilletsAndChamfersLocal(faces, features);
  MarkForRecognition(features);
}

void DeleteFilletFeatures(const MOD_BODY& body) {
  if (!afr_controls::m_bFilletedFeature) return;
  AFRList<CflFeature*> features;
  for (const FRFACE& face : FacesOf(body)) {
    CflFeature* feature = QueryCflFeatureFaceAttrib(face);
    // Several faces may carry one feature; listing it once keeps it from being deleted twice.
    if (IsOfRecognition(feature)) features.AddUnique(feature);
  }
  // The faces let go first, so that none refers to a deleted feature.
  CflRemoveFeatureFaceAttribs(features);
  CflDeleteFeatures(features);
}

void DetachFilletMarks(const MOD_BODY& body) {
  if (!afr_controls::m_bFilletedFeature) return;
  // Detaches whatever mark a face has, without asking who made it.
  for (const MOD_FACE face : FacesOf(body)) CflDetachFeatureFaceAttrib(face);
}
