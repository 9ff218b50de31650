#pragma once

#include "fr/parameterisers/extrude.h"

/// A cut ends where the skin of the part was before it, and a boss on the skin that it stands on, be that round or
/// sloping. Takes off the solid what the straight sweep of the outline has beyond it.
void TrimToSkin(TXPExtrudeFeature& feature);
