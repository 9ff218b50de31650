/*
 * Marks the faces of a feature with the features they belong to, so that a face leads back to them
 * until the marks are deleted.
 */
#include "holes/model/feature_face_marks.h"

#include "holes/model/attribute_types.h"

FRHoleFeatureFaceAttrib* FindFRHoleFeatureFaceAttrib(const MOD_FACE& face) {
  return g_holeFeatureFaceAttribType.Find(face);
}

FRHoleFeatureFaceAttrib* AttachFRHoleFeatureFaceAttrib(FRHoleFeature* feature) {
  if (!feature) return nullptr;
  AFREntList<FRFACE> faces;
  feature->GetFeatureFaces(faces, 0);
  FRHoleFeatureFaceAttrib* mark = nullptr;
  for (const FRFACE& face : faces) {
    // A null face ends the marking; the faces before it keep their marks.
    if (!face.data()) return nullptr;
    mark = FindFRHoleFeatureFaceAttrib(face);
    if (!mark) mark = g_holeFeatureFaceAttribType.Attach(face);
    mark->GetFeatures().AddUnique(feature);
  }
  return mark;
}

void AttachFRHoleFeatureFaceAttribs(const AFRList<FRHoleFeature*>& features) {
  for (FRHoleFeature* feature : features) AttachFRHoleFeatureFaceAttrib(feature);
}

// Deletes whole marks, including entries for features that aren't in the list. A face shared by
// two features is met twice, and the second time there is no mark left to delete.
void DetachFRHoleFeatureFaceAttribs(const AFRList<FRHoleFeature*>& features) {
  for (const FRHoleFeature* feature : features) {
    if (!feature) continue;
    AFREntList<FRFACE> faces;
    feature->GetFeatureFaces(faces, 0);
    for (const FRFACE& face : faces) delete FindFRHoleFeatureFaceAttrib(face);
  }
}
