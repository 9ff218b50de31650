/*
 * Ties the faces and edges of a reference sheet to their visible groups, with one kind of mark for
 * each and the group as its payload. The payload is a bare pointer to the group, so the marks have
 * to come off before the groups are deleted, as the destructor of the visibility model does.
 */
#include "pockets/setup/visible_marks.h"

#include "pockets/model/marks.h"

namespace {

McPocketMarks g_visibleFace("McPocketVisibleFaceAttrib");
McPocketMarks g_visibleEdge("McPocketVisibleEdgeAttrib");

}  // namespace

void RemoveMcPocketVisibleFaceAttribType() {
  g_visibleFace.Remove();
}
void RemoveMcPocketVisibleEdgeAttribType() {
  g_visibleEdge.Remove();
}

McPocketAttrib* QueryMcPocketVisibleEdgeAttrib(const MOD_EDGE& edge) {
  return g_visibleEdge.Find(edge);
}
// The cast relies on TagVisibleEdges, which hands in a group of this type with each edge mark.
McPocketVisibleEdgeGroup* VisibleEdgeGroup(const MOD_EDGE& edge) {
  const McPocketAttrib* const mark = QueryMcPocketVisibleEdgeAttrib(edge);
  return mark ? static_cast<McPocketVisibleEdgeGroup*>(mark->GetPayload()) : nullptr;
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
// Reads the faces out of each group, so it has to run while the groups still exist.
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
