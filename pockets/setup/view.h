#pragma once

#include "fr/pockets/sheet_feature.h"
#include "pockets/pool/pocket_util.h"
#include "pockets/setup/sheet_region.h"

// The questions that recognition along a set-up direction asks about what shows.

using McPocketFaceGroups = AFRList<McPocketVisibleFaceGroup*>;
using McPocketEdgeGroups = AFRList<McPocketVisibleEdgeGroup*>;

void MergeFaceLists(const McPocketFaceGroups& groups, AFREntList<FRFACE>& faces);       // of the reference sheet
void MergeSheetFaceLists(const McPocketFaceGroups& groups, AFREntList<FRFACE>& faces);  // of the body
int HasShallowerNeighbour(const McPocketVisibleFaceGroup* group);
int CreateSheetFeature(McPocketSheetRegion* region, AFRList<McPocketSheetFeature*>& sheets);
void CollectVisibleEdgeLists(const AFREntList<FREDGE>& edges, McPocketEdgeGroups& groups);
void CollectBoundaryVisibleEdgeLists(const AFREntList<FRCOEDGE>& coedges, McPocketEdgeGroups& groups);
/// New boundaries: the one around the groups, and the others.
void BuildRegionBoundaries(const McPocketFaceGroups& groups, AFRList<FRBoundary*>& others,
                           AFRList<FRBoundary*>& enclosing);

int IsFilletRegion(const McPocketUtil& util, const McPocketVisibleFaceGroup* group, CflFeature*& fillet);
void FindNeighbourRegion(const McPocketUtil& util, McPocketVisibleEdgeGroup* edges, McPocketVisibleFaceGroup* faces,
                         McPocketVisibleEdgeGroup*& neighbour, CflFeature*& fillet);
void FindOppositeEdgeGroup(const McPocketUtil& util, McPocketVisibleEdgeGroup* edges,
                           McPocketVisibleEdgeGroup*& opposite, int flag);

// Orders for the lists' Sort, which puts b before a on a negative answer.
int CompareSheetsByDepth(McPocketSheetFeature* const& a, McPocketSheetFeature* const& b);
int CompareSheetRecordsByDepth(McPocketVisibleFaceGroup* const& a, McPocketVisibleFaceGroup* const& b);
