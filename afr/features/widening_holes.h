#pragma once

#include "fr/modeler.h"

/// The walls of all holes in these faces that widen towards their mouth there, as sunk and rounded ones do. Where the
/// room above such a mouth is filled, its wall can't run on through the filling as a straight one does.
MODENT_LIST WallsOfWideningHoles(const MODENT_LIST& faces);

/// All faces of what stands on these, as a pin in a pocket does.
MODENT_LIST FacesOfPins(const MODENT_LIST& floor);

/// Holes in the floor of a hollow, or in what stands on it, keep their room when the hollow is filled, as those have
/// whose walls run on when the floor is deleted. A blind one would become a void in the filling.
void LeaveRoomForHoles(MODENT_LIST floor, MOD_BODY& filling);
