#pragma once

#include "cfl/model/leaning.h"
#include "pockets/pool/pocket_util.h"

/// The fillet or chamfer that a face is; null for any other face, and for a blend of which nothing
/// is known.
CflFeature* BlendOf(const McPocketUtil& util, const MOD_FACE& face);
