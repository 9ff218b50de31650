#include "modeler/healing/changes/whole_faces.h"

#include "modeler/healing/changes/join_over.h"

void MakeFacesWhole(const MOD_BODY& body) {
  MODENT_LIST edges;
  body.all_edges(edges);
  JoinPieces(edges);
}
