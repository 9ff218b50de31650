#pragma once

#include <functional>

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Takes a boss or a rib off where removing its own faces doesn't do. A side that is flush with the part runs on below,
/// so it has to stay and end lower. What is in the block only has to go along, such as the rim of a hole through it.
/// `remove` gets the faces that this leads to, and may be asked again with others. False leaves the body as it was.
bool RemoveBlock(const MOD_BODY& body, const AFREntList<FRFACE>& block,
                 const std::function<bool(const AFREntList<FRFACE>&)>& remove);
