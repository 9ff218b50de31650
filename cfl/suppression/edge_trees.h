#pragma once

#include "fr/cfl/chains.h"

// The edge trees of features that are suppressed tell which sharp edges stand in their place.

/// The edges that the trees of suppressed features hold already. These are left alone.
AFREntList<FREDGE> KnownTreeEdges(const AFRList<CflChain*>& chains);
/// Brings the others in line with the body. Returns the edges that are gone.
AFREntList<FREDGE> RefreshEdgeTrees(const MOD_BODY& body, const AFRList<CflChain*>& chains,
                                    const AFREntList<FREDGE>& known);
void AddTreeEdge(CflFeature& feature, const MOD_EDGE& edge);
