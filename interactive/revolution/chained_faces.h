#pragma once

#include "interactive/revolution/surfaces.h"

/// The faces of a revolution that was grown from picked ones.
struct ChainedFaces {
  AFREntList<FRFACE> revolved, shoulders, caps, turnEnds;
};

/// Without the rounded corners of the part, and what lies beyond them. A chain that doesn't go all round has none.
ChainedFaces WithoutCorners(const ChainedFaces& chain, const AFREntList<FRFACE>& seeds, const RevolveAxis& axis);
