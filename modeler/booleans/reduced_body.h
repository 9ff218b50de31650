#pragma once

#include "modeler/booleans/operand.h"

/// The body without the hollows in its planes that have nothing to do with an operation:
/// they stay clear of `region` and hold none of the faces `needed`, nor anything that grows
/// on these. Exact, and what keeps a change to a plate with thousands of holes as cheap as
/// one to a block.
Operand ReducedBody(MDLBody* body, const FRBox& region, const std::vector<MDLFace*>& needed = {});
