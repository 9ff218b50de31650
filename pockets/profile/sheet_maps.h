#pragma once

#include "pockets/profile/cluster_model.h"

// Carry over to the cluster's sheet what stands behind the pockets' own outlines: edges of the part
// behind the corners, walls behind the sides.
void MapSheetVertices(const FRUnitVector& axis, McPocketSheetMaps& maps);
void MapSheetEdges(const FRUnitVector& axis, McPocketSheetMaps& maps);
