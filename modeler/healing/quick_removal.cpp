/*
 * Removes faces group by group by the quick way alone, and notes a failed request so that the same
 * one is turned down at once next time.
 */
#include "modeler/healing/quick_removal.h"

#include "modeler/healing/delete_faces.h"
#include "modeler/healing/removal_request.h"
#include "modeler/records/guarded.h"

bool DeleteFacesQuickly(const MOD_BODY& handle, const MODENT_LIST& list, const JudgeClosing& judge) {
  MDLBody* const body = Live(handle);
  if (!body) return false;
  const std::vector<MDLFace*> faces = LiveFaces(body, list);
  // Having no live faces, or all of the body's, fails before any request is made.
  if (faces.empty() || static_cast<int>(faces.size()) == body->faces.count) return false;
  const RemovalRequest request(handle, list, kQuickly);
  if (request.WasRefused()) return false;
  const auto remove = [&](const std::vector<MDLFace*>& group) { return RemoveQuickly(group, judge); };
  if (Guarded([&] { return RemoveInTurn(body, GroupsOf(faces), remove); })) return true;
  if (!judge) request.NoteRefusal();  // who judged may do otherwise next time
  return false;
}
