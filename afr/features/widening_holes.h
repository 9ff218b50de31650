#pragma once

#include "fr/modeler.h"

/// The walls of all holes in these faces that widen towards their mouth there, as sunk and rounded ones do. Where the
/// room above such a mouth is filled, its wall can't run on through the filling as a straight one does.
MODENT_LIST WallsOfWideningHoles(const MODENT_LIST& faces);

/// What stands within these faces or is sunk into them, up to where it leaves the part through another face.
MODENT_LIST FacesInside(const MODENT_LIST& faces);
