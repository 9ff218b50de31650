#include "modeler/healing/requests/face_groups.h"
#include "modeler/healing/requests/one_by_one.h"
#include "modeler/healing/requests/quick_removal.h"
#include "modeler/records/guarded.h"

// Blends go with their chain where one plan closes the whole gap. Where a corner of it can't be closed, each blend
// still lies between two supports and two ends, so then they go one by one: the supports grow until they meet in the
// sharp edge, and blends that are still there count as ends.

int MOD_BODY::delete_blends(const MODENT_LIST& list) {
  MDLBody* const body = Live(*this);
  if (!body) return 0;
  const FaceGroup blends = LiveFaces(body, list);
  if (blends.empty()) return 1;
  if (static_cast<int>(blends.size()) == body->faces.count) return 0;
  if (DeleteFacesQuickly(*this, list)) return 1;
  return blends.size() > 1 && Guarded([&] { return RemoveOneByOne(blends); });
}
