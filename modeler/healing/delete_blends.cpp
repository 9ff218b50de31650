#include "modeler/healing/delete_faces.h"
#include "modeler/healing/removal_request.h"
#include "modeler/records/guarded.h"

// Blends go with their chain where one plan closes the whole gap. A long chain leaves one with many corners, and
// often there is none. But each blend alone lies between two supports and two ends, so then they go one by one:
// the supports grow until they meet in the sharp edge, and blends that are still there count as ends.

namespace {

bool RemoveBlends(MDLBody* body, const std::vector<MDLFace*>& blends, bool may_go_together) {
  if (may_go_together && RemoveInTurn(body, GroupsOf(blends), RemoveQuickly)) return true;
  std::vector<std::vector<MDLFace*>> each;
  for (MDLFace* blend : blends) each.push_back({blend});
  return blends.size() > 1 && RemoveInTurn(body, each, RemoveQuickly);
}

}  // namespace

int MOD_BODY::delete_blends(const MODENT_LIST& list) {
  MDLBody* const body = Live(*this);
  if (!body) return 0;
  const std::vector<MDLFace*> blends = LiveFaces(body, list);
  if (static_cast<int>(blends.size()) == body->faces.count) return blends.empty();
  const RemovalRequest request(*this, list, kDeleteBlends);
  if (request.WasRefused()) return 0;
  const bool may_go_together = !RemovalRequest(*this, list, kDeleteFaces).WasRefused();
  if (Guarded([&] { return RemoveBlends(body, blends, may_go_together); })) return 1;
  request.NoteRefusal();
  return 0;
}
