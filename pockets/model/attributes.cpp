/*
 * Keeps two kinds of marks on faces: one names the pocket whose walls or floor a face is, the
 * other the pocket that ends on it. The marks point at features without owning them, so a feature
 * has to be untagged before it goes and while its face lists are still filled. The lookup from
 * face to pocket reads the first kind only.
 */
#include "pockets/model/attributes.h"

#include "pockets/model/marks.h"

namespace {

McPocketMarks g_featureFace("McPocketFeatureFaceAttrib");
McPocketMarks g_supportFace("McPocketSupportFaceAttrib");

}  // namespace

McPocketAttrib::~McPocketAttrib() = default;

void DefineMcPocketFeatureFaceAttribType(const MOD_ENT& anchor) {
  g_featureFace.Define(anchor);
}
void DefineMcPocketSupportFaceAttribType(const MOD_ENT& anchor) {
  g_supportFace.Define(anchor);
}
void RemoveMcPocketFeatureFaceAttribType() {
  g_featureFace.Remove();
}
void RemoveMcPocketSupportFaceAttribType() {
  g_supportFace.Remove();
}

McPocketAttrib* QueryMcPocketFeatureFaceAttrib(const MOD_FACE& face) {
  return g_featureFace.Find(face);
}
McPocketAttrib* QueryMcPocketSupportFaceAttrib(const MOD_FACE& face) {
  return g_supportFace.Find(face);
}

FRMcPocketFeature* OwningPocket(const MOD_FACE& face) {
  const McPocketAttrib* const mark = QueryMcPocketFeatureFaceAttrib(face);
  // The cast holds because TagFeatureFaces is the only place that attaches marks of this kind, and
  // its payload is a feature.
  return mark ? static_cast<FRMcPocketFeature*>(mark->GetPayload()) : nullptr;
}

McPocketAttrib* TagFeatureFaces(FRMcPocketFeature* feature) {
  if (!feature) return nullptr;
  AFREntList<FRFACE> faces, virtualFaces;
  // Other types leave their created end faces unmarked, so OwningPocket doesn't lead from such a
  // face to them.
  if (feature->GetType() == FRMcFeatureType::Floor) faces = feature->GetCreatedEndFaces();
  feature->GetVirtualFaces(virtualFaces);
  faces.AddList(feature->GetCreatedShellFaces()).AddList(virtualFaces);
  return Tag(faces, g_featureFace, feature);
}

void UntagFeatureFaces(const FRMcPocketFeature* feature) {
  if (!feature) return;
  AFREntList<FRFACE> faces = feature->GetCreatedShellFaces(), virtualFaces;
  feature->GetVirtualFaces(virtualFaces);
  // A face in two of the lists does no harm: the second time there is no mark left to delete.
  faces.AddList(feature->GetCreatedEndFaces()).AddUniqueList(virtualFaces);
  Untag(faces, g_featureFace);
}

McPocketAttrib* TagSupportFaces(FRMcPocketFeature* feature) {
  return feature ? Tag(feature->GetSharedEndFaces2(), g_supportFace, feature) : nullptr;
}

void UntagSupportFaces(const FRMcPocketFeature* feature) {
  if (feature) Untag(feature->GetSharedEndFaces2(), g_supportFace);
}

void UntagPocketFeature(const FRMcPocketFeature* feature) {
  UntagFeatureFaces(feature);
  UntagSupportFaces(feature);
}
