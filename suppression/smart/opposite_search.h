#pragma once

#include "suppression/smart/loop_hole_step.h"

/// What the extension of the hole's start edge can meet, best first.
std::vector<FROppositeResult> FindOppositeEntity(FRSmartRun& run, FRLoopHole& hole);

/// Whether a point lies on the inner side of a face's border where that meets the hole.
int GetBoundaryType(const FRSmartRun& run, const FRExternalFace& face, const FRPosition& point);

/// Whether two edges are pieces of one: on one curve, between the same surfaces, seen from
/// opposite sides.
int AreExternalEdgesCodefined(const FRSmartRun& run, const FRExternalEdge& a, const FRExternalEdge& b);

/// Where a point on an edge's curve lies as seen from the edge's vertex at the hole.
enum class EdgeExtension { Behind, Within, Ahead };
EdgeExtension CheckEdgeExtension(const FRSmartRun& run, const FRExternalEdge& edge, const FRPosition& point);
