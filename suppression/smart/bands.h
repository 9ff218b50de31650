#pragma once

#include "suppression/smart/run.h"

// A band runs round once between two rims that have to meet when it is gone.

/// The faces less those of the bands among them.
AFREntList<FRFACE> WithoutBands(AFREntList<FRFACE> faces);
/// Removes the bands among the faces from the body and from the list.
int CloseBands(FRSmartRun& run, AFREntList<FRFACE>& faces);
