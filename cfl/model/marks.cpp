/*
 * Ties faces and edges to features, and faces to chains, through attributes attached to the
 * entities themselves. Face and edge marks share one attribute type, while chains have their own.
 * A feature is marked on a single face, but removal clears its whole face list. Bulk adding keeps
 * a mark that is already there.
 */
#include "fr/cfl/marks.h"

#include "cfl/interface/attribute_types.h"

MOD_ATTRIB* CflFeatureFaceAttrib::clone(bool split) const {
  return split ? nullptr : new CflFeatureFaceAttrib(*this);
}
CflChainAttrib::~CflChainAttrib() = default;
CflCreatedEdgeAttrib::~CflCreatedEdgeAttrib() = default;

namespace {

// A null feature or one without data gives a default face, which callers pass on unchecked.
FRFACE FirstFace(const CflFeature* feature) {
  return feature && feature->GetFeatureData() ? feature->GetFeatureData()->GetFace() : FRFACE();
}

CflFeatureFaceAttrib* Mark(const MOD_ENT& entity, CflFeature* feature) {
  return g_cflFeatureFaceAttribType.Attach(entity, feature);
}

CflFeatureFaceAttrib* MarkOn(const MOD_ENT& entity) {
  return g_cflFeatureFaceAttribType.Find(entity);
}

// The first feature to claim a face keeps it; a later one with the same face leaves the mark as it
// is.
void AddFaceMark(CflFeature* feature) {
  const MOD_ENT face = FirstFace(feature);
  if (!MarkOn(face)) Mark(face, feature);
}

}  // namespace

CflFeatureFaceAttrib* QueryCflFeatureFaceAttrib(const MOD_FACE& face) {
  return MarkOn(face);
}

// Null means either no mark or a mark without a feature; CflQueryFeatureFaceAttrib2 tells the two
// apart by its return value.
CflFeature* QueryCflFeatureFaceAttrib(const FRFACE& face) {
  const CflFeatureFaceAttrib* mark = MarkOn(face);
  return mark ? mark->GetFeature() : nullptr;
}

int QueryCflFeatureFaceAttrib2(const FRFACE& face, CflFeature*& feature) {
  feature = QueryCflFeatureFaceAttrib(face);
  return MarkOn(face) != nullptr;
}

CflFeatureFaceAttrib* CflAttachFeatureFaceAttrib(CflFeature* feature) {
  return Mark(FirstFace(feature), feature);
}

void CflAddFeatureFaceAttribs(const AFRList<CflFeature*>& features) {
  for (CflFeature* feature : features) AddFaceMark(feature);
}

// Faces that no feature claims get a mark with a null feature. With faces A, B, C and one feature
// on A, B and C are marked that way. The list is a by-value working copy, from which claimed faces
// are struck.
void CflAddFeatureFaceAttribs2(AFREntList<FRFACE> faces, const AFRList<CflFeature*>& features) {
  for (CflFeature* feature : features) {
    AddFaceMark(feature);
    faces.Remove(FirstFace(feature));
  }
  for (const FRFACE& face : faces) Mark(face, nullptr);
}

// Null-feature marks on faces outside these features' lists stay; CflRemoveFeatureFaceAttribs2
// clears them when given the faces.
void CflRemoveFeatureFaceAttribs(const AFRList<CflFeature*>& features) {
  for (const CflFeature* feature : features)
    if (feature && feature->GetFeatureData()) CflRemoveFeatureFaceAttribs2(feature->GetFeatureData()->GetFaceList());
}

void CflRemoveFeatureFaceAttribs2(const AFREntList<FRFACE>& faces) {
  for (const FRFACE& face : faces) g_cflFeatureFaceAttribType.DeleteAttributesOn(face);
}

void CflDetachFeatureFaceAttrib(const MOD_FACE& face) {
  g_cflFeatureFaceAttribType.Detach(face);
}

void GetCflFeatureFaces(const AFRList<CflFeature*>& features, AFREntList<FRFACE>& faces) {
  for (const CflFeature* feature : features)
    if (feature && feature->GetFeatureData()) faces.AddUniqueList(feature->GetFeatureData()->GetFaceList());
}

CflFeatureFaceAttrib* QueryCflFeatureEdgeAttrib(const MOD_EDGE& edge) {
  return MarkOn(edge);
}

void CflAttachFeatureEdgeAttribs(CflFeature* feature) {
  if (!feature) return;
  for (const FREDGE& edge : feature->GetTreeData()->GetEdgeList()) {
    if (!edge.data()) return;
    if (!MarkOn(edge)) Mark(edge, feature);
  }
}

void CflAddFeatureEdgeAttribs(const AFRList<CflFeature*>& features) {
  for (CflFeature* feature : features) CflAttachFeatureEdgeAttribs(feature);
}

// Clears an edge whichever feature its mark names: if two features share an edge, removing either
// one unmarks it for both.
void CflRemoveFeatureEdgeAttribs(const AFRList<CflFeature*>& features) {
  for (const CflFeature* feature : features) {
    if (!feature) continue;
    for (const FREDGE& edge : feature->GetTreeData()->GetEdgeList())
      g_cflFeatureFaceAttribType.DeleteAttributesOn(edge);
  }
}

CflChainAttrib* QueryCflChainAttrib(const MOD_FACE& face) {
  return g_cflChainAttribType.Find(face);
}

void CflAddChainAttribs(CflLeafChain* chain) {
  if (!chain) return;
  for (const CflFeature* feature : chain->GetFeatures()) g_cflChainAttribType.Attach(FirstFace(feature), chain);
}

// Looks up each face anew, so it has to run while the features still give the faces that were
// marked.
void CflRemoveChainAttribs(const CflLeafChain* chain) {
  if (!chain) return;
  for (const CflFeature* feature : chain->GetFeatures()) g_cflChainAttribType.DeleteAttributesOn(FirstFace(feature));
}
