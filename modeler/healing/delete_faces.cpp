#include <algorithm>

#include "modeler/edits/edit.h"
#include "modeler/healing/delete_faces.h"
#include "modeler/healing/fill_cells.h"
#include "modeler/healing/removal_request.h"
#include "modeler/healing/run_edges_on.h"
#include "modeler/healing/trusted_removal.h"
#include "modeler/records/guarded.h"

// Faces are removed by the first of several ways that gives a body to be trusted. The quick
// and exact ones come first: most holes only leave loops behind, and most other features
// close when the edges around them run on.

namespace {

using Faces = std::vector<MDLFace*>;

}  // namespace

bool RemoveQuickly(const Faces& faces, const JudgeClosing& judge) {
  {
    EditScope scope(faces.front()->body);
    if (Guarded([&] { return DropLoops(faces, FaceSet(faces.begin(), faces.end())); })) return scope.Keep();
  }
  return RunEdgesOn(faces, judge);
}

namespace {

/// Sure of more, but it takes a tenth of a second and more.
bool RemoveByCells(const Faces& faces) {
  return RemoveBy([&](Faces& touched) { return FillCells(faces, touched); }, faces);
}

/// A group that stays is often asked for alone next.
bool RemoveGroup(const Faces& faces) {
  MODENT_LIST list;
  for (MDLFace* face : faces) list.add(MOD_FACE(face));
  const RemovalRequest request(MOD_BODY(faces.front()->body), list, kDeleteFaces);
  if (request.WasRefused()) return false;
  if (RemoveQuickly(faces) || RemoveByCells(faces)) return true;
  request.NoteRefusal();
  return false;
}

}  // namespace

std::vector<std::vector<MDLFace*>> GroupsOf(const Faces& faces) {
  FaceSet open(faces.begin(), faces.end());
  std::vector<Faces> groups;
  for (MDLFace* seed : faces) {
    if (!open.erase(seed)) continue;
    Faces group{seed};
    for (std::size_t i = 0; i < group.size(); ++i)
      for (const MDLLoop* loop = group[i]->loops; loop; loop = loop->next)
        for (const MDLCoEdge* coedge : Ring(loop->start))
          if (coedge->partner[0] && open.erase(coedge->partner[0]->loop->face))
            group.push_back(coedge->partner[0]->loop->face);
    groups.push_back(std::move(group));
  }
  return groups;
}

bool RemoveInTurn(MDLBody* body, std::vector<Faces> groups, const std::function<bool(const Faces&)>& remove) {
  EditScope scope(body);
  for (std::size_t before = groups.size() + 1; !groups.empty() && groups.size() < before;) {
    before = groups.size();
    groups.erase(std::remove_if(groups.begin(), groups.end(), remove), groups.end());
  }
  return groups.empty() && scope.Keep();
}

namespace {

/// A cut that went through under a boss and the boss's new underside only close together.
bool RemoveThoroughly(MDLBody* body, const Faces& faces) {
  const std::vector<Faces> groups = GroupsOf(faces);
  return RemoveByCells(faces) || (groups.size() > 1 && RemoveInTurn(body, groups, RemoveGroup));
}

}  // namespace

std::vector<MDLFace*> LiveFaces(const MDLBody* body, const MODENT_LIST& list) {
  Faces faces;
  FaceSet seen;
  for (const MOD_FACE handle : list)
    if (MDLFace* face = Live(handle); face && face->body == body && seen.insert(face).second) faces.push_back(face);
  return faces;
}

int MOD_BODY::delete_faces_heal(const MODENT_LIST& list) {
  MDLBody* const body = Live(*this);
  if (!body) return 0;
  const Faces faces = LiveFaces(body, list);
  if (faces.empty()) return 1;
  if (static_cast<int>(faces.size()) == body->faces.count) return 0;
  if (DeleteFacesQuickly(*this, list)) return 1;
  const RemovalRequest request(*this, list, kDeleteFaces);
  if (request.WasRefused()) return 0;
  if (Guarded([&] { return RemoveThoroughly(body, faces); })) return 1;
  request.NoteRefusal();
  return 0;
}

// Every border closes by itself where it can, so the two don't differ.
int MOD_BODY::delete_faces_heal_loop_independent(const MODENT_LIST& faces) {
  return delete_faces_heal(faces);
}
