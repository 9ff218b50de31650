#pragma once

#include <vector>

#include "fr/compound/hole_info.h"

using HoleWord = std::vector<const char*>;

/// One symbol for each hole. False, as below, when a hole can't be measured.
bool SpellHoles(TXHoleInfoInterface& info, const AFR_Lin_List& run, const FRUnitVector& direction, HoleWord& word);

/// Every hole between what its two ends look like. `reversed` swaps the ends. Without a
/// direction cones are told apart by their own ends.
bool SpellConnectedHoles(TXHoleInfoInterface& info, const AFR_Lin_List& chains, const AFR_Lin_List& run,
                         const FRUnitVector* direction, bool reversed, HoleWord& word);
