#pragma once

#include "pockets/pool/pocket_util.h"

/// The border around a region of a reference sheet, moved along the region's normal down to the bottom of a pocket;
/// each side gets the wall that its edge has. Null when a side stands for no edge, as one whose wall leans away.
MOD_BODY LowerOutline(const AFREntList<FRCOEDGE>& border, const MOD_FACE& region, const FRPosition& bottom,
                      const FRMap<FREDGE, FRFACE>& wallOfEdge, FRMap<FREDGE, FRFACE>& wallOfSide);
