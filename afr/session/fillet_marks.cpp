#include "afr/session/fillet_marks.h"

#include "fr/cfl.h"

namespace {

AFREntList<FRFACE> AsFaces(const MODENT_LIST& entities) {
  AFREntList<FRFACE> faces;
  for (int i = 0; i < entities.num_ents(); ++i) faces.AddUnique(MOD_FACE(entities[i]));
  return faces;
}

AFREntList<FRFACE> FacesOf(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  return AsFaces(faces);
}

}  // namespace

void MarkFillets(const MOD_BODY& body) {
  if (!afr_controls::m_bFilletedFeature) return;
  AFRList<CflFeature*> features;
  CflRecognizeFilletsAndChamfers(body, features);
  CflAddFeatureFaceAttribs(features);
}

void MarkFilletsAround(const MODENT_LIST& entities) {
  if (!afr_controls::m_bFilletedFeature) return;
  AFREntList<FRFACE> faces = AsFaces(entities);
  AFRList<CflFeature*> features;
  CflRecognizeFilletsAndChamfersLocal(faces, features);
  CflAddFeatureFaceAttribs(features);
}

void DeleteFilletFeatures(const MOD_BODY& body) {
  if (!afr_controls::m_bFilletedFeature) return;
  AFRList<CflFeature*> features;
  for (const FRFACE& face : FacesOf(body))
    if (CflFeature* feature = QueryCflFeatureFaceAttrib(face)) features.AddUnique(feature);
  CflRemoveFeatureFaceAttribs(features);
  CflDeleteFeatures(features);
}

void DetachFilletMarks(const MOD_BODY& body) {
  if (!afr_controls::m_bFilletedFeature) return;
  for (const MOD_FACE face : FacesOf(body)) CflDetachFeatureFaceAttrib(face);
}
