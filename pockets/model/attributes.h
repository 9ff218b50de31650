#pragma once

#include "fr/modeler.h"
#include "fr/pockets/feature.h"
#include "pockets/setup/visible_groups.h"

// Marks by which faces and edges know the pocket or the visible group that they belong to. An
// entity keeps its first mark of a kind.

/// Names an object that it does not own.
class McPocketAttrib : public MOD_ATTRIB {
 public:
  McPocketAttrib(const MOD_ENT& entity, const MOD_ATTRIB_DEF& type, void* payload)
      : MOD_ATTRIB(entity, type), m_payload(payload) {}
  ~McPocketAttrib() override;
  void* GetPayload() const { return m_payload; }

 private:
  void* m_payload;
};

// ---- the types; a definition leaves a type that is there alone
void DefineMcPocketFeatureFaceAttribType(const MOD_ENT& anchor);
void DefineMcPocketSupportFaceAttribType(const MOD_ENT& anchor);
void RemoveMcPocketFeatureFaceAttribType();
void RemoveMcPocketSupportFaceAttribType();
void RemoveMcPocketVisibleFaceAttribType();
void RemoveMcPocketVisibleEdgeAttribType();

// ---- lookup: null without a mark
McPocketAttrib* QueryMcPocketFeatureFaceAttrib(const MOD_FACE& face);
McPocketAttrib* QueryMcPocketSupportFaceAttrib(const MOD_FACE& face);
McPocketAttrib* QueryMcPocketVisibleEdgeAttrib(const MOD_EDGE& edge);
/// The pocket that a face belongs to, and the group that an edge belongs to.
FRMcPocketFeature* OwningPocket(const MOD_FACE& face);
McPocketVisibleEdgeGroup* VisibleEdgeGroup(const MOD_EDGE& edge);

// ---- pockets. Marking answers the mark of the last face, null when a face had to be given up;
// removing doesn't look at whom a mark names.
McPocketAttrib* TagFeatureFaces(FRMcPocketFeature* feature);
void UntagFeatureFaces(const FRMcPocketFeature* feature);
McPocketAttrib* TagSupportFaces(FRMcPocketFeature* feature);
void UntagSupportFaces(const FRMcPocketFeature* feature);
void UntagPocketFeature(const FRMcPocketFeature* feature);

// ---- visible groups
McPocketAttrib* TagVisibleFaces(McPocketVisibleFaceGroup* group);
McPocketAttrib* TagVisibleEdges(McPocketVisibleEdgeGroup* group);
void TagVisibleFaceLists(const AFRList<McPocketVisibleFaceGroup*>& groups);
void TagVisibleEdgeLists(const AFRList<McPocketVisibleEdgeGroup*>& groups);
void UntagVisibleFaceLists(const AFRList<McPocketVisibleFaceGroup*>& groups);
void UntagVisibleEdgeLists(const AFRList<McPocketVisibleEdgeGroup*>& groups);
