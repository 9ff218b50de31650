#include "modeler/healing/changes/join_over.h"

#include "modeler/transfer/transfer.h"

bool JoinOver(MDLEdge* edge, const FaceSet& lids) {
  const MOD_VERTEX ends[] = {MOD_VERTEX(edge->start), MOD_VERTEX(edge->end)};
  MOD_FACE stays(edge->coedges[0]->loop->face), goes(edge->coedges[1]->loop->face);
  if (lids.count(stays.data())) std::swap(stays, goes);
  MOD_LOOP cutOff;
  const int done = stays == goes ? MilEulerOperators::DeleteEdgeSplitLoop(MOD_EDGE(edge), cutOff)
                                 : MilEulerOperators::DeleteEdgeMergeFaces(MOD_EDGE(edge), goes);
  for (const MOD_VERTEX& handle : ends)
    if (MDLVertex* const end = Live(handle)) JoinEdgesAt(end);
  return done != 0;
}

void JoinPieces(const MODENT_LIST& edges, const FaceSet& lids) {
  for (const MOD_EDGE handle : edges) {
    MDLEdge* const edge = Live(handle);
    if (edge && edge->coedges.size() == 2 &&
        MOD_FACE(edge->coedges[0]->loop->face).geometry_is_same(MOD_FACE(edge->coedges[1]->loop->face)))
      JoinOver(edge, lids);
  }
}
