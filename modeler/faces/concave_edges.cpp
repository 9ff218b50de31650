#include "modeler/faces/concave_edges.h"

#include "modeler/records/controls.h"
#include "modeler/records/facts.h"
#include "modeler/records/walk.h"

bool HasConcaveEdge(const MOD_FACE& handle) {
  const MDLFace* face = Live(handle);
  if (!face) return false;
  std::optional<bool>& known = FactsOf(face).concaveEdge[controls.bodySense != 0];
  if (known) return *known;
  bool found = false;
  for (const MDLLoop* loop = face->loops; loop && !found; loop = loop->next)
    for (MDLCoEdge* coedge : Ring(loop->start)) {
      const mil_ed_convexity code = MOD_COEDGE(coedge).edge_mid_convexity();
      found = found || code == mil_ed_convexity::concave || code == mil_ed_convexity::smoothConcave;
    }
  known = found;
  return found;
}
