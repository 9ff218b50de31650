#pragma once

#include <vector>

#include "fr/modeler.h"

/// What lies outside the corner between two neighbouring coedges of a boundary.
struct Corner {
  std::vector<MOD_COEDGE>
      outside;          // that end there, on the way from the face across the first to that across the second
  bool isOpen = false;  // an open edge ended the way
};
Corner CornerBetween(const MOD_COEDGE& before, const MOD_COEDGE& after);
