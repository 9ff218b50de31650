#include "modeler/healing/join_over.h"

#include "modeler/transfer/transfer.h"

bool JoinOver(MDLEdge* edge) {
  MDLVertex* const ends[] = {edge->start, edge->end};
  const MOD_FACE one(edge->coedges[0]->loop->face), other(edge->coedges[1]->loop->face);
  MOD_LOOP cutOff;
  const int done = one == other ? MilEulerOperators::DeleteEdgeSplitLoop(MOD_EDGE(edge), cutOff)
                                : MilEulerOperators::DeleteEdgeMergeFaces(MOD_EDGE(edge), other);
  for (MDLVertex* end : ends)
    if (end && end->live) JoinEdgesAt(end);
  return done != 0;
}
