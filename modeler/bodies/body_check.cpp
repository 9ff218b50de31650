#include "fr/modeler/body.h"
#include "modeler/faces/check_face.h"

namespace {

/// Two faces at an edge pass it in opposite ways, or one of them is inside out.
bool IsPaired(const MDLEdge* edge) {
  for (const MDLCoEdge* coedge : edge->coedges) {
    if (coedge->edge != edge) return false;
    for (int side : {0, 1}) {
      const MDLCoEdge* partner = coedge->partner[side];
      if (partner && (partner->partner[side] != coedge || partner->along == coedge->along)) return false;
    }
  }
  return edge->coedges.size() != 2 || edge->coedges[0]->partner[0];
}

bool IsSound(const MDLBody* body) {
  for (const MDLEdge* edge : InOrder(body->edges))
    if (!IsPaired(edge)) return false;
  for (const MDLFace* face : InOrder(body->faces))
    if (!IsSound(face)) return false;
  return true;
}

}  // namespace

int MOD_BODY::mil_check(int& valid) const {
  const MDLBody* body = Live(*this);
  if (!body) return 0;
  valid = IsSound(body);
  return 1;
}

int MOD_BODY::check() const {
  int valid = 0;
  return mil_check(valid) && valid;
}

int MDLCheckTopology(const MOD_ENT& entity, int& errors) {
  int valid = 0;
  if (const MDLFace* face = Live(MOD_FACE(entity)))
    valid = IsSound(face);
  else if (!MOD_BODY(entity).mil_check(valid))
    return 0;
  errors = !valid;
  return 1;
}
