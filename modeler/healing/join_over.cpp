#include "modeler/healing/join_over.h"

#include "modeler/transfer/transfer.h"

bool JoinOver(MDLEdge* edge) {
  const MOD_VERTEX ends[] = {MOD_VERTEX(edge->start), MOD_VERTEX(edge->end)};
  const MOD_FACE one(edge->coedges[0]->loop->face), other(edge->coedges[1]->loop->face);
  MOD_LOOP cutOff;
  const int done = one == other ? MilEulerOperators::DeleteEdgeSplitLoop(MOD_EDGE(edge), cutOff)
                                : MilEulerOperators::DeleteEdgeMergeFaces(MOD_EDGE(edge), other);
  for (const MOD_VERTEX& handle : ends)
    if (MDLVertex* const end = Live(handle)) JoinEdgesAt(end);
  return done != 0;
}
