#pragma once

#include "fr/interactive/records.h"

/// Takes in what goes with a feature that can't be removed alone, and makes the solid that the removal of all fills or
/// takes away. Null, with the faces as they were, when nothing helps. The part stays as it is.
MOD_BODY AddCompanions(AFREntList<FRFACE>& feature, VOLUME_TYPE type);

/// Whether the feature's faces can go without others, when the gap closes by edges that run on.
bool GoesAlone(const AFREntList<FRFACE>& feature, VOLUME_TYPE type);

/// The same of the feature's faces alone, when the gap closes by edges that run on.
MOD_BODY VolumeAlone(const AFREntList<FRFACE>& feature, VOLUME_TYPE type);
