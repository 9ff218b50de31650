#pragma once

#include "holes/recognizer/recog_info.h"

// Toroidal walls that face their axis at some places and look away from it at others.

bool IsMixedTorusRim(const FRHoleRecogInfo& info);
/// The rim coedges at the two ends of the tube angle; both lists stay as they are when the
/// wall has none.
void FindToroidalEndCoedges(const FRHoleRecogInfo& info, AFREntList<FRCOEDGE>& low, AFREntList<FRCOEDGE>& high);
