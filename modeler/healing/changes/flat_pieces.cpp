#include "modeler/healing/changes/flat_pieces.h"

#include "modeler/healing/changes/join_over.h"

void JoinFlatPieces(const MOD_BODY& body) {
  MODENT_LIST edges, flat;
  body.all_edges(edges);
  for (const MOD_EDGE edge : edges)
    if (edge.coedge().owner_face().is_planar()) flat.push(edge);
  JoinPieces(flat);
}
