#include "modeler/healing/quick_removal.h"

#include <unordered_map>

#include "modeler/healing/delete_faces.h"
#include "modeler/healing/removal_request.h"
#include "modeler/records/guarded.h"

namespace {

using Groups = std::vector<std::vector<MDLFace*>>;

/// As the pieces of a round bevel that the walls of a hexagonal recess cut through. They have one border, which closes
/// all at once.
bool TouchInCorners(const Groups& groups) {
  std::unordered_map<const MDLVertex*, std::size_t> corners;  // with the group that has been there
  for (std::size_t i = 0; i < groups.size(); ++i)
    for (const MDLFace* face : groups[i])
      for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
        for (const MDLCoEdge* coedge : Ring(loop->start))
          if (const MDLVertex* corner = StartOf(coedge); corner && corners.emplace(corner, i).first->second != i)
            return true;
  return false;
}

}  // namespace

bool DeleteFacesQuickly(const MOD_BODY& handle, const MODENT_LIST& list, const JudgeClosing& judge) {
  MDLBody* const body = Live(handle);
  if (!body) return false;
  const std::vector<MDLFace*> faces = LiveFaces(body, list);
  if (faces.empty() || static_cast<int>(faces.size()) == body->faces.count) return false;
  const RemovalRequest request(handle, list, kQuickly);
  if (request.WasRefused()) return false;
  const auto remove = [&](const std::vector<MDLFace*>& group) { return RemoveQuickly(group, judge); };
  const Groups groups = GroupsOf(faces);
  if (Guarded([&] { return RemoveInTurn(body, groups, remove) || (TouchInCorners(groups) && remove(faces)); }))
    return true;
  if (!judge) request.NoteRefusal();  // who judged may do otherwise next time
  return false;
}
