#include "modeler/records/facts.h"

FaceFacts& FactsOf(const MDLFace* face) {
  if (!face->facts) face->facts = std::make_unique<FaceFacts>();
  return *face->facts;
}

OutlineFacts& OutlineOf(const MDLFace* face) {
  if (!face->outline) face->outline = std::make_unique<OutlineFacts>();
  return *face->outline;
}

CoEdgeFacts& FactsOf(const MDLCoEdge* coedge) {
  if (!coedge->facts) coedge->facts = std::make_unique<CoEdgeFacts>();
  return *coedge->facts;
}

EdgeFacts& FactsOf(const MDLEdge* edge) {
  if (!edge->facts) edge->facts = std::make_unique<EdgeFacts>();
  return *edge->facts;
}
