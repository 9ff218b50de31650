#pragma once

#include "fr/parameterisers/extrude.h"

/// What an extruded feature looks like in a plane across its axis.
struct Outline {
  MOD_BODY sheet;  // the caller's; null when there is none
  FRMap<FREDGE, FRFACE> wallOfEdge;
};

/// The edges of the end face. Openings in it that lead elsewhere don't count. None for an end face that is
/// divided, or that meets its walls in blends.
Outline OutlineOfEnd(const TXPExtrudeFeature& feature);

/// The walls' surfaces, cut in the plane of the bottom.
Outline OutlineOfWalls(const TXPExtrudeFeature& feature);

/// The same without the islands on the floor: a ring turned into a face may have much more core than groove.
Outline OutlineAroundIslands(const TXPExtrudeFeature& feature);
