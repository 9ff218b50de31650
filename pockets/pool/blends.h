#pragma once

#include "pockets/pool/pocket_util.h"

/// The fillet or chamfer that a face is; null for any other face, and for a blend of which nothing
/// is known.
CflFeature* BlendOf(const McPocketUtil& util, const MOD_FACE& face);

/// Whether a blend runs along the face, or along one of the faces. One that only ends there doesn't.
bool LeansOn(const CflFeature& blend, const MOD_FACE& face);
bool LeansOn(const CflFeature& blend, const AFREntList<FRFACE>& faces);
