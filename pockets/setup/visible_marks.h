#pragma once

#include "pockets/setup/visible_groups.h"

// Marks by which faces and edges of a reference sheet know the visible group that they belong to.
// The types come with their first mark.

class McPocketAttrib;

void RemoveMcPocketVisibleFaceAttribType();
void RemoveMcPocketVisibleEdgeAttribType();

/// Null without a mark.
McPocketAttrib* QueryMcPocketVisibleEdgeAttrib(const MOD_EDGE& edge);
McPocketVisibleEdgeGroup* VisibleEdgeGroup(const MOD_EDGE& edge);

McPocketAttrib* TagVisibleFaces(McPocketVisibleFaceGroup* group);
McPocketAttrib* TagVisibleEdges(McPocketVisibleEdgeGroup* group);
void TagVisibleFaceLists(const AFRList<McPocketVisibleFaceGroup*>& groups);
void TagVisibleEdgeLists(const AFRList<McPocketVisibleEdgeGroup*>& groups);
void UntagVisibleFaceLists(const AFRList<McPocketVisibleFaceGroup*>& groups);
void UntagVisibleEdgeLists(const AFRList<McPocketVisibleEdgeGroup*>& groups);
