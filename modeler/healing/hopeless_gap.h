#pragma once

#include <gp_Trsf.hxx>

#include "modeler/healing/drop_loops.h"

/// What lies around a gap that cells are to close.
struct GapSurroundings {
  const std::vector<MDLFace*>& faces;  // of the body, in the region
  const FaceSet& gone;
  const FaceSet& neighbours;  // their surfaces may bound material anywhere in the region; all other faces stay
  gp_Trsf toFrame;
  FRBox region;  // in the frame; nothing changes beyond
};

/// Some line through the gap shows that no choice of cells can close it. That takes a fraction of a millisecond, the
/// cells a tenth of a second.
bool IsHopeless(const GapSurroundings& gap);
