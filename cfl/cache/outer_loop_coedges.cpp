/*
 * Hands the caller's list straight to the modeler's own face query.
 */
#include "cfl/cache/outer_loop_coedges.h"

void CflGetOuterLoopCoedges(const MOD_FACE& face, MODENT_LIST& coedges) {
  face.all_coedges(&coedges, nullptr);
}
