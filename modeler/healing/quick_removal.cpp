#include "modeler/healing/quick_removal.h"

#include "modeler/healing/delete_faces.h"
#include "modeler/records/guarded.h"

bool DeleteFacesQuickly(const MOD_BODY& handle, const MODENT_LIST& list) {
  MDLBody* const body = Live(handle);
  if (!body) return false;
  const std::vector<MDLFace*> faces = LiveFaces(body, list);
  if (faces.empty() || static_cast<int>(faces.size()) == body->faces.count) return false;
  return Guarded([&] { return RemoveInTurn(body, GroupsOf(faces), RemoveQuickly); });
}
