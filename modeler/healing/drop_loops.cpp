#include "modeler/healing/drop_loops.h"

#include <algorithm>

#include "modeler/boundary/loop_trace.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/external_loops.h"

namespace {

bool Borders(const MDLLoop* loop, const FaceSet& set) {
  for (const MDLCoEdge* coedge : Ring(loop->start))
    if (!coedge->partner[0] || !set.count(coedge->partner[0]->loop->face)) return false;
  return true;
}

}  // namespace

bool IsFilledBy(const MDLLoop* loop, const FaceSet& set) {
  return Borders(loop, set) && IsHole(loop);
}

std::vector<MDLLoop*> BorderLoops(const std::vector<MDLFace*>& faces, const FaceSet& set) {
  std::vector<MDLLoop*> border;
  std::unordered_set<const MDLLoop*> seen;
  for (const MDLFace* face : faces)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) {
        MDLLoop* across = coedge->partner[0] ? coedge->partner[0]->loop : nullptr;
        if (across && !set.count(across->face) && seen.insert(across).second) border.push_back(across);
      }
  return border;
}

bool DropLoops(const std::vector<MDLFace*>& faces, const FaceSet& set) {
  const std::vector<MDLLoop*> border = BorderLoops(faces, set);
  if (!std::all_of(border.begin(), border.end(), [&](const MDLLoop* loop) { return IsFilledBy(loop, set); }))
    return false;
  for (MDLLoop* loop : border) Kill(loop);
  RemoveFaces(faces);
  return true;
}
