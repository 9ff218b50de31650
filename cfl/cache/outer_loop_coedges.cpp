#include "cfl/cache/outer_loop_coedges.h"

void CflGetOuterLoopCoedges(const MOD_FACE& face, MODENT_LIST& coedges) {
  const int loops = face.num_loops();
  for (MOD_LOOP loop = face.loop(); loop.data(); loop = loop.next())
    if (loop.external() || loops == 1) loop.all_coedges(coedges);
}
