#pragma once

#include "fr/afr/feature_set.h"

/// Recognition takes a hole off by its flat ends, so countersunk and pointed ones escape it. This adds their
/// sections to the set, as features like the others. Nothing happens while the host doesn't ask for round holes.
void AddMissingHoles(FEAT_SET& set);
