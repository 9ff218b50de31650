#pragma once

#include <optional>

#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/requests/face_groups.h"

/// What parts a bump from the rest.
struct BumpGround {
  FaceSet feet;  // what it stands on
  FaceSet ends;  // those of its walls on which arms or ribs lean, which end there
};
/// The likeliest answer first.
std::vector<BumpGround> GroundsUnder(const FaceGroup& walls);
/// Only where something leans on the walls.
std::optional<BumpGround> GroundBesideArms(const FaceGroup& walls);
