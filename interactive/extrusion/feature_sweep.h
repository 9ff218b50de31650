#pragma once

#include "interactive/extrusion/grown_faces.h"

/// The sweep that makes a cut or boss: from the end that it closes to its mouth, or down to its foot.
struct FeatureSweep {
  FRVector along;    // as long as the feature is deep
  double draft = 0;  // of all walls, positive where they spread along the sweep; 0 when they differ
  MOD_FACE end;      // the largest flat one; null for a feature that is open there too
};

/// Told by the feature's faces and the solid that its removal changes. Without a solid its flat end tells the depth.
FeatureSweep SweepBehind(const GrownFeature& feature, const MOD_BODY& solid, VOLUME_TYPE type);

/// Up to the draft of cast parts.
bool RunsAlong(const MOD_FACE& face, const FRUnitVector& direction);
/// The largest flat face across the direction; null without one.
MOD_FACE LargestAcross(const FRUnitVector& direction, const AFREntList<FRFACE>& faces);
