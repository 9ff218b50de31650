#pragma once

#include <vector>

#include "modeler/records/records.h"

/// The branch of two surfaces' intersection that runs by the point, walked along from there in both directions until
/// it leaves the region or a surface, closes, or the surfaces touch. None where they touch at the start already.
std::vector<CurveState> WalkedBranch(const MDLSurface& a, const MDLSurface& b, const FRPosition& p,
                                     const FRBox& region);
