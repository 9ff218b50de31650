#pragma once

#include "suppression/smart/run.h"

// A band runs round once between two rims that have to meet when it is gone.

/// Removes the bands among the faces from the body and from the list.
int CloseBands(FRSmartRun& run, AFREntList<FRFACE>& faces);
