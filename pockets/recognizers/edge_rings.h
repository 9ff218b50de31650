#pragma once

#include "pockets/pool/pocket_util.h"

// Prismatic pockets need no floor: their walls stand in a ring around one direction, and straight
// edges along it part them.

/// Adds a feature for every ring of walls among the faces that belong to no pocket yet.
void RecognizeFromEdges(const McPocketUtil& util, const AFREntList<FRFACE>& faces,
                        AFRList<FRMcPocketFeature*>& features);

/// Walks from an edge across the faces around the direction until it is back; 0 when it gets lost or
/// comes back too soon. The record then holds just the edges walked.
int TraceEdgeRing(const McPocketUtil& util, const MOD_EDGE& start, const FRUnitVector& direction,
                  McPocketFeatureData& record);
/// Ring when the faces look inwards, Island when they look outwards.
void ClassifyRingWinding(McPocketFeatureData& record);
/// Decides which end of a ring is the pocket's bottom, and turns the record to it; 0 when none can be.
/// `twin` is set when both ends lead into pockets, so that there are two.
int ChooseRingEnds(const McPocketUtil& util, McPocketFeatureData& record, int& twin);
void ReverseRing(McPocketFeatureData& record);
