#pragma once

#include "suppression/smart/run.h"

/// Whether the faces run round once between two rims that have to meet when they are gone.
bool IsBand(const AFREntList<FRFACE>& faces);
int CloseBand(FRSmartRun& run, const AFREntList<FRFACE>& faces);
