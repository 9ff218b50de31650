#pragma once

#include "fr/interactive/records.h"
#include "interactive/extrusion/above_foot.h"

/// The faces of the cut or boss to which a face belongs.
struct GrownFeature {
  AFREntList<FRFACE> wallsAndEnds;
  AFREntList<FRFACE> all;  // with its blends, and what stands or opens inside it; none for a plate without walls
};
GrownFeature GrowFeature(const MOD_FACE& picked, VOLUME_TYPE type);
/// Without the faces that a boss shares with the part, over which it would grow on.
GrownFeature GrowBossToItsFoot(const MOD_FACE& picked, BossPlace place);
