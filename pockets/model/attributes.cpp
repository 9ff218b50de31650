#include "pockets/model/attributes.h"

#include "cfl/interface/attribute_types.h"

namespace {

CflAttribTypeHandle g_featureFace("McPocketFeatureFaceAttrib");
CflAttribTypeHandle g_supportFace("McPocketSupportFaceAttrib");
CflAttribTypeHandle g_visibleFace("McPocketVisibleFaceAttrib");
CflAttribTypeHandle g_visibleEdge("McPocketVisibleEdgeAttrib");

McPocketAttrib* MarkOf(const MOD_ENT& entity, const CflAttribTypeHandle& kind) {
  return static_cast<McPocketAttrib*>(MOD_ATTRIB::find_attrib(entity, kind.Get()));
}

/// Entities that are marked already keep their mark. One that is gone ends the marking.
template <class Entities>
McPocketAttrib* Tag(const Entities& entities, CflAttribTypeHandle& kind, void* payload) {
  McPocketAttrib* last = nullptr;
  for (const auto& entity : entities) {
    last = MarkOf(entity, kind);
    if (last) continue;
    if (entity.isNULL()) return nullptr;
    kind.Define(entity);
    last = new McPocketAttrib(entity, *kind.Get(), payload);
  }
  return last;
}

template <class Entities>
void Untag(const Entities& entities, const CflAttribTypeHandle& kind) {
  for (const auto& entity : entities) {
    const McPocketAttrib* const mark = MarkOf(entity, kind);
    MOD_ATTRIB::cleanup_attrib(entity, kind.Get());
    delete mark;
  }
}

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
void RemoveMcPocketVisibleFaceAttribType() {
  g_visibleFace.Remove();
}
void RemoveMcPocketVisibleEdgeAttribType() {
  g_visibleEdge.Remove();
}

McPocketAttrib* QueryMcPocketFeatureFaceAttrib(const MOD_FACE& face) {
  return MarkOf(face, g_featureFace);
}
McPocketAttrib* QueryMcPocketSupportFaceAttrib(const MOD_FACE& face) {
  return MarkOf(face, g_supportFace);
}
McPocketAttrib* QueryMcPocketVisibleEdgeAttrib(const MOD_EDGE& edge) {
  return MarkOf(edge, g_visibleEdge);
}

FRMcPocketFeature* OwningPocket(const MOD_FACE& face) {
  const McPocketAttrib* const mark = QueryMcPocketFeatureFaceAttrib(face);
  return mark ? static_cast<FRMcPocketFeature*>(mark->GetPayload()) : nullptr;
}
McPocketVisibleEdgeGroup* VisibleEdgeGroup(const MOD_EDGE& edge) {
  const McPocketAttrib* const mark = QueryMcPocketVisibleEdgeAttrib(edge);
  return mark ? static_cast<McPocketVisibleEdgeGroup*>(mark->GetPayload()) : nullptr;
}

McPocketAttrib* TagFeatureFaces(FRMcPocketFeature* feature) {
  if (!feature) return nullptr;
  AFREntList<FRFACE> faces, virtualFaces;
  if (feature->GetType() == FRMcFeatureType::Floor) faces = feature->GetCreatedEndFaces();
  feature->GetVirtualFaces(virtualFaces);
  faces.AddList(feature->GetCreatedShellFaces()).AddList(virtualFaces);
  return Tag(faces, g_featureFace, feature);
}

void UntagFeatureFaces(const FRMcPocketFeature* feature) {
  if (!feature) return;
  AFREntList<FRFACE> faces = feature->GetCreatedShellFaces(), virtualFaces;
  feature->GetVirtualFaces(virtualFaces);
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

McPocketAttrib* TagVisibleFaces(McPocketVisibleFaceGroup* group) {
  return group ? Tag(group->Faces, g_visibleFace, group) : nullptr;
}
McPocketAttrib* TagVisibleEdges(McPocketVisibleEdgeGroup* group) {
  return group ? Tag(group->Edges, g_visibleEdge, group) : nullptr;
}

void TagVisibleFaceLists(const AFRList<McPocketVisibleFaceGroup*>& groups) {
  for (McPocketVisibleFaceGroup* group : groups) TagVisibleFaces(group);
}
void TagVisibleEdgeLists(const AFRList<McPocketVisibleEdgeGroup*>& groups) {
  for (McPocketVisibleEdgeGroup* group : groups) TagVisibleEdges(group);
}
void UntagVisibleFaceLists(const AFRList<McPocketVisibleFaceGroup*>& groups) {
  for (const McPocketVisibleFaceGroup* group : groups) {
    if (group) Untag(group->Faces, g_visibleFace);
  }
}
void UntagVisibleEdgeLists(const AFRList<McPocketVisibleEdgeGroup*>& groups) {
  for (const McPocketVisibleEdgeGroup* group : groups) {
    if (group) Untag(group->Edges, g_visibleEdge);
  }
}
