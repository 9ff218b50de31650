#pragma once

#include "pockets/profile/cluster_model.h"

// Tells, for the outline that a pocket has got, which edge of the part stands at each corner and
// which wall on each side. The answers go to the pocket and to the maps of its cluster.

/// For an outline that runs along the walls. A side on none of them stays out.
void MapProfileSheet(FRMcPocketFeature& feature, McPocketSheetMaps& maps);
/// For one that may run beside them, as blends stand between: a side belongs to the nearest wall,
/// first of those between whose limits (FRFaceWithLimits*) it runs.
void MapProfileSheetWithLimits(FRMcPocketFeature& feature, McPocketSheetMaps& maps, const AFR_Lin_List& limits);
