#pragma once

#include "fr/cfl.h"

/// Whether the fillet or chamfer runs along an edge and knows its faces; null isn't one.
bool IsEdgeBlend(const CflFeature* blend);
/// The faces on which it leans, on both sides.
AFREntList<FRFACE> SupportsOf(const CflFeature& blend);
/// The marked blends next to the faces that run along one of them.
AFRList<CflFeature*> BlendsBeside(const AFREntList<FRFACE>& faces);

/// Records a point of the sharp edge that the blend replaced, as seen from the support that counts as its first.
void RecordSharpEdge(const CflFeature& blend, const FRPosition& point, int primarySupport);
