#pragma once

#include "fr/interactive/records.h"

/// Takes in what goes with a feature that can't be removed alone, and makes the solid that the removal of all fills or
/// takes away. Null, with the faces as they were, when nothing helps. The part stays as it is.
MOD_BODY AddCompanions(AFREntList<FRFACE>& feature, VOLUME_TYPE type);

/// Whether the gap closes at once without any.
bool ComesOffAlone(const AFREntList<FRFACE>& feature, VOLUME_TYPE type);
