#pragma once

#include <vector>

#include "fr/modeler.h"

/// Where two surfaces meet: every branch in full when they meet in lines and conics. Of others only the one that
/// runs by the point, as far as it stays within the region: so the time is bounded by the region's size.
std::vector<MOD_CURVE> BranchesNear(const MOD_SURFACE& a, const MOD_SURFACE& b, const FRPosition& p,
                                    const FRBox& region);

/// Of these the one nearest to the point, the first of equals; null without one. How near it comes is for the
/// caller to judge.
MOD_CURVE BranchThrough(const MOD_SURFACE& a, const MOD_SURFACE& b, const FRPosition& p, const FRBox& region);
