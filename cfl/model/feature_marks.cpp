/*
 * Attaches, finds and removes the marks that lead from a face to its feature. A mark that names a
 * feature goes on the feature's first face, while removal visits all its faces and so takes
 * nameless marks off the others too. The adding functions keep a mark that the first face already
 * has; the attach function makes a new one without looking.
 */
#include "cfl/model/feature_marks.h"

#include "cfl/interface/attribute_types.h"
#include "fr/cfl.h"

namespace {

// Null for a null feature and for one without topology.
FRFACE FirstFace(const CflFeature* feature) {
  return feature && feature->GetFeatureData() ? feature->GetFeatureData()->GetFace() : FRFACE();
}

void MarkFeature(CflFeature* feature) {
  if (feature && !QueryCflFeatureFaceAttrib(MOD_FACE(FirstFace(feature)))) CflAttachFeatureFaceAttrib(feature);
}

}  // namespace

CflFeatureFaceAttrib* QueryCflFeatureFaceAttrib(const MOD_FACE& face) {
  return static_cast<CflFeatureFaceAttrib*>(MOD_ATTRIB::find_attrib(face, g_cflFeatureFaceAttribType.Get()));
}

CflFeature* QueryCflFeatureFaceAttrib(const FRFACE& face) {
  const CflFeatureFaceAttrib* mark = QueryCflFeatureFaceAttrib(MOD_FACE(face));
  return mark ? mark->GetFeature() : nullptr;
}

// Tells an unmarked face, 0, from one whose mark names no feature, 1 with `feature` null.
int QueryCflFeatureFaceAttrib2(const FRFACE& face, CflFeature*& feature) {
  feature = QueryCflFeatureFaceAttrib(face);
  return QueryCflFeatureFaceAttrib(MOD_FACE(face)) != nullptr;
}

CflFeatureFaceAttrib* CflAttachFeatureFaceAttrib(CflFeature* feature) {
  const MOD_ENT face = FirstFace(feature);
  return face.data() ? new CflFeatureFaceAttrib(face, g_cflFeatureFaceAttribType.For(face), feature) : nullptr;
}

void CflAddFeatureFaceAttribs(const AFRList<CflFeature*>& features) {
  for (CflFeature* feature : features) MarkFeature(feature);
}

void CflAddFeatureFaceAttribs2(AFREntList<FRFACE> faces, const AFRList<CflFeature*>& features) {
  for (CflFeature* feature : features) {
    MarkFeature(feature);
    // `faces` is the function's own copy, so the caller's list keeps its entries. With a feature
    // on A and B and the list A, B, C, the mark on A names the feature, and B and C get nameless
    // ones.
    faces.Remove(FirstFace(feature));
  }
  for (const FRFACE& face : faces)
    if (face.data()) new CflFeatureFaceAttrib(face, g_cflFeatureFaceAttribType.For(face), nullptr);
}

void CflRemoveFeatureFaceAttribs(const AFRList<CflFeature*>& features) {
  for (const CflFeature* feature : features)
    if (feature && feature->GetFeatureData()) CflRemoveFeatureFaceAttribs2(feature->GetFeatureData()->GetFaceList());
}

void CflRemoveFeatureFaceAttribs2(const AFREntList<FRFACE>& faces) {
  for (const FRFACE& face : faces) CflDeleteAttrib(face, g_cflFeatureFaceAttribType);
}

void CflDetachFeatureFaceAttrib(const MOD_FACE& face) {
  MOD_ATTRIB::cleanup_attrib(face, g_cflFeatureFaceAttribType.Get());
}

// Adds to what `faces` already holds, without duplicates.
void GetCflFeatureFaces(const AFRList<CflFeature*>& features, AFREntList<FRFACE>& faces) {
  for (const CflFeature* feature : features)
    if (feature && feature->GetFeatureData()) faces.AddUniqueList(feature->GetFeatureData()->GetFaceList());
}
