#pragma once

#include "holes/recognizer/recog_info.h"

// Which faces make up a wall, and what bounds it at its two ends.

/// The pieces of a wall that the model splits lengthwise, grown from one of them: connected
/// faces on one surface with a single outer loop.
void CollectSplitHoleFaces(const MOD_FACE& face, AFREntList<FRFACE>& wall);
/// All connected faces on the face's surface.
void CollectSameSurfaceFaces(const MOD_FACE& face, AFREntList<FRFACE>& wall);
/// The two loops that bound the wall; untouched when there aren't exactly two.
void FindWallEndLoops(const AFREntList<FRFACE>& wall, MOD_LOOP& first, MOD_LOOP& second);
/// One closed rim ends the wall at its second end, two at both. More say nothing.
void EndAtRims(const std::vector<const FRBoundary*>& rims, FRHoleRecogInfo& info);
/// Of three or more closed rims the two that lie farthest apart along the axis.
void SelectFarthestEndBoundaries(const std::vector<const FRBoundary*>& rims, FRHoleRecogInfo& info);
/// The boundary of a partial wall that reaches farthest along its axis.
void SelectHoleBoundary(const AFRList<FRBoundary*>& boundaries, FRHoleRecogInfo& info);
/// The coedges at the two ends of a partial wall's rim.
bool FindPartialEnds(bool mixedTypes, FRHoleRecogInfo& info);

AFREntList<FRCOEDGE> CoedgesOf(const FRBoundary& boundary);
