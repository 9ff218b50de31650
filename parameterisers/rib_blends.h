#pragma once

#include "fr/parameterisers/rib.h"

/// Sorts the marked fillets and chamfers on the rib by what they lean on, finds those of the host's support
/// faces that its rim meets, and records on each blend the sharp edge that it replaced.
void SortRibBlends(TXPRibFeature& feature);
