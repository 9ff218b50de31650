#include "suppression/smart/steps.h"

namespace {

/// A sphere is whole without any of its loops, a torus without one that goes round neither way.
bool ClosesWithoutLoop(const MOD_FACE& face) {
  const mil_surf_type type = face.analytic_type();
  return type == mil_surf_type::sphere || (type == mil_surf_type::torus && face.num_external_loops() == 1);
}

}  // namespace

// A rim of several loops, as round a groove or a pocket with an island, is closed by the
// surface that all its neighbours lie on.
bool ClosesByItself(const FRLoopHole& hole) {
  MODENT_LIST loops;
  hole.loopFace.all_loops(loops);
  const MOD_COEDGE rim = MOD_LOOP(loops[0]).start();
  const MOD_FACE around = rim.owner_face_partner();
  if (around.isNULL()) return false;
  for (int i = 1; i < loops.num_ents(); ++i)
    if (!MOD_LOOP(loops[i]).start().owner_face_partner().geometry_is_same(around)) return false;
  return loops.num_ents() > 1 || !rim.partner().loop().external() || ClosesWithoutLoop(around);
}

int DeleteInnerLoopHole(const FRLoopHole& hole) {
  if (!ClosesByItself(hole)) return 0;
  const MOD_FACE around = hole.loopFace.loop().start().owner_face_partner();
  return MilSetGeometry::SetFaceGeometry(hole.loopFace, around.geometry(), around.sense());
}
