#include <algorithm>

#include "modeler/edits/edit.h"
#include "modeler/healing/cells/fill_cells.h"
#include "modeler/healing/checks/sound_removal.h"
#include "modeler/healing/checks/trusted_removal.h"
#include "modeler/healing/hollows/cover_hollows.h"
#include "modeler/healing/hollows/fill_hollow.h"
#include "modeler/healing/requests/edge_blends.h"
#include "modeler/healing/requests/face_groups.h"
#include "modeler/healing/requests/one_by_one.h"
#include "modeler/healing/requests/quick_removal.h"
#include "modeler/healing/requests/removal_request.h"
#include "modeler/records/guarded.h"

// Faces are removed by the first of these ways that gives a body to be trusted, and `RemoveSoundly` judges each
// outcome:
//  1. Quickly: most holes only leave loops behind, and most other features close when the edges around them run on.
//  2. By cells, into which the surfaces around cut the space.
//  3. Beside hollows that run into them, and which have to end there.
//  4. One by one, as the blends of a chain.
// Faces that don't hang together go in groups, each by these ways. Only hosts, who know that the faces are a feature,
// get what takes longer and believes in more:
//  5. With the bevels and rounds that turn a corner with them.
//  6. As a bump, cut off what it stands on.
//  7. As a hollow, by what fills it; `fill_hollow.cpp` lists all that may.

namespace {

/// Sure of more, but it takes tens of milliseconds.
bool RemoveByCells(const FaceGroup& faces) {
  const ClosingCheck check(faces, DirectionOfGap(faces, BorderTells::ifNearlyAllAgree));
  return RemoveBy([&](FaceGroup& touched) { return FillCells(faces, touched); }, check);
}

/// A group that stays is often asked for alone next.
bool RemoveGroup(const FaceGroup& faces) {
  const RemovalRequest request(MOD_BODY(faces.front()->body), ListOf(faces), kDeleteFaces);
  if (request.WasRefused()) return false;
  if (RemoveQuickly(faces) || RemoveByCells(faces)) return true;
  request.NoteRefusal();
  return false;
}

bool RemoveSlowly(const FaceGroup& faces) {
  return RemoveBesideHollows(faces) || (faces.size() > 1 && RemoveOneByOne(faces));
}

bool RemoveGroupAnyhow(const FaceGroup& faces) {
  return RemoveGroup(faces) || RemoveSlowly(faces);
}

/// The walls of a slit that runs right through have nothing between them, and only close together.
bool RemoveTogether(MDLBody* body, std::vector<FaceGroup> groups) {
  EditScope scope(body);
  const auto removeLeft = [](const FaceGroup& group) { return RemoveLeftOf(group, RemoveGroup); };
  groups.erase(std::remove_if(groups.begin(), groups.end(), removeLeft), groups.end());
  FaceGroup rest;
  for (const FaceGroup& group : groups) rest.insert(rest.end(), group.begin(), group.end());
  rest = LeftOf(rest);
  return (rest.empty() || RemoveQuickly(rest)) && scope.Keep();
}

bool RemoveThoroughly(MDLBody* body, const FaceGroup& faces) {
  if (RemoveByCells(faces)) return true;
  const std::vector<FaceGroup> groups = GroupsOf(faces);
  if (groups.size() == 1) return RemoveSlowly(faces);
  return RemoveTogether(body, groups) || RemoveInTurn(body, groups, RemoveGroupAnyhow);
}

}  // namespace

int MOD_BODY::delete_faces_heal(const MODENT_LIST& list) {
  MDLBody* const body = Live(*this);
  if (!body) return 0;
  const FaceGroup faces = LiveFaces(body, list);
  if (faces.empty()) return 1;
  if (static_cast<int>(faces.size()) == body->faces.count) return 0;
  if (DeleteFacesQuickly(*this, list)) return 1;
  const RemovalRequest request(*this, list, kDeleteFaces);
  if (request.WasRefused()) return 0;
  if (RemoveSoundly(faces, [&] { return RemoveThoroughly(body, faces); })) return 1;
  request.NoteRefusal();
  return 0;
}

// Every border closes by itself where it can, whichever is called. Here one also does where another hollow runs in:
// only hosts that want the faces gone wait for that.
int MOD_BODY::delete_faces_heal_loop_independent(const MODENT_LIST& faces) {
  return delete_faces_heal(faces) || RemoveWithEdgeBlends(*this, faces) || FillHollows(*this, faces);
}
