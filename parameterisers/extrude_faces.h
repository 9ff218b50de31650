#pragma once

#include "fr/parameterisers/extrude.h"
#include "fr/topology/pocket_feature.h"
#include "topology/coedges.h"

/// Sorts the feature's faces into ends and walls, the faces around it into those that it opens onto and those
/// that stand beside its ends, and finds the axis.
void ClassifyFaces(TXPExtrudeFeature& feature);

/// Sorts the marked fillets and chamfers on the feature by what they lean on: an end, the part around the
/// feature, or two walls. Blends at the ends are no ends, walls or supports themselves.
void ClassifyBlends(TXPExtrudeFeature& feature);

/// A wall, whether or not the host named it; not a rounding or bevel between one and an end face.
bool IsUpright(const MOD_FACE& face, const FRUnitVector& axis);

/// Whether the feature bends at the edge as between its end and its walls.
bool LeadsInwards(const MOD_COEDGE& coedge, const TXPExtrudeFeature& feature);
/// Whether the face meets one of the others at such an edge.
bool LeadsInwards(const MOD_FACE& face, const AFREntList<FRFACE>& others, const TXPExtrudeFeature& feature);

/// How far the faces reach along a direction, seen from the origin.
CoedgeReach ReachOf(const AFREntList<FRFACE>& faces, const FRUnitVector& along);

/// The feature as the measures of pockets take it.
FRUtilPocketFeature AsPocket(const TXPExtrudeFeature& feature);
