#include "modeler/edits/edit.h"
#include "modeler/healing/changes/removal_volume.h"

// The feature goes for a moment, just to see what goes with it.
MOD_BODY MOD_BODY::create_solid(const MODENT_LIST& faces, int) {
  MDLBody* body = Live(*this);
  if (!body || faces.num_ents() == 0) return {};
  const RemovalVolume removal(faces);
  const EditScope justToLook(body);
  return delete_faces_heal(faces) ? removal.Make() : MOD_BODY();
}
