#include "modeler/healing/checks/sound_removal.h"

#include <algorithm>
#include <deque>

#include "modeler/bodies/lumps.h"
#include "modeler/edits/journal.h"
#include "modeler/faces/face_moments.h"
#include "modeler/faces/faces_near.h"
#include "modeler/healing/checks/bevels_on_bump.h"
#include "modeler/healing/checks/broken_edges.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/checks/sound_outcome.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/intersections/winding.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"

// The ways to close a gap look at what they reshape. What they leave alone may suffer as well: a void or a hole that
// reached into a bump would stay in the air, and a part may fall in two. The body's undo knows what has changed, so
// that only this and what lies in the room of the faces that went is looked at.

namespace {

using LoopGroup = std::vector<MDLLoop*>;

bool HasSize(const MDLFace* face, const LoopGroup& changed) {
  double border = 0;
  bool isPointed = false;
  ForEachSide(changed, [&](MDLCoEdge* side) {
    const double length = MOD_COEDGE(side).length();
    border += length;
    isPointed |= length < FR_RESABS;
  });
  return !isPointed && (border == 0 || MomentsOf(face).area > FR_RESABS * border);
}

/// Faces that nobody touched, in the room of those that went.
FaceGroup Bystanders(const MOD_BODY& body, const FRBox& room, const FaceGroup& changed) {
  MODENT_LIST near;
  FacesNear(body, room, near);
  FaceGroup others;
  for (const MOD_FACE face : near)
    if (std::find(changed.begin(), changed.end(), face.data()) == changed.end() &&
        (room >> FRBox(face.get_point_on_face(), face.get_point_on_face())))
      others.push_back(face.data());
  return others;
}

/// Of its face; null after the last.
const MDLCoEdge* SideAfter(const MDLCoEdge* side) {
  const MDLLoop* const loop = side->loop;
  return side->next != loop->start ? side->next : loop->next ? loop->next->start : nullptr;
}

/// Looks across one side of each face found so far in turn, and starts from a small one: a plate has thousands of
/// sides, and may well be next to all others.
bool HangTogether(const FaceGroup& faces) {
  FaceSet missing(faces.begin(), faces.end()), seen;
  std::deque<const MDLCoEdge*> open;
  const auto add = [&](const MDLFace* face) {
    if (!seen.insert(face).second) return;
    missing.erase(face);
    if (face->loops) open.push_back(face->loops->start);
  };
  const auto hasFewerLoops = [](const MDLFace* a, const MDLFace* b) { return a->loopCount < b->loopCount; };
  add(*std::min_element(faces.begin(), faces.end(), hasFewerLoops));
  for (; !missing.empty() && !open.empty(); open.pop_front()) {
    const MDLCoEdge* const side = open.front();
    if (const MDLFace* beyond = FaceAcross(side)) add(beyond);
    if (const MDLCoEdge* next = SideAfter(side)) open.push_back(next);
  }
  return missing.empty();
}

/// Most removals end in one piece, which is soon seen. Else all pieces count, as they are and as they were. Those that
/// a slot had cut off have to join what is left, too: each closed by itself, they would lie in one another.
bool HoldsTogether(const MOD_BODY& body, const FaceGroup& changed, TrialEdit& removal) {
  if (HangTogether(changed)) return true;
  if (!std::all_of(changed.begin(), changed.end(), [&](MDLFace* face) { return IsBehind(body, MOD_FACE(face)); }))
    return false;
  const int pieces = CountShells(body.data());
  removal.TakeBack();
  const int before = CountShells(body.data());
  return removal.Repeat() && pieces <= before;
}

/// Another face goes on at every edge, looking the same way.
bool AreClosedAround(const LoopGroup& loops) {
  bool isClosed = true;
  ForEachSide(loops, [&](const MDLCoEdge* side) { isClosed &= side->partner[0] != nullptr; });
  return isClosed;
}

/// Where a hole touches a face along a line, more than two faces meet, and borders may run along themselves.
bool MeetOthersInLine(const LoopGroup& loops) {
  bool meets = false;
  ForEachSide(loops, [&](const MDLCoEdge* side) { meets |= side->edge->coedges.size() > 2; });
  return meets;
}

bool IsSoundFace(MDLFace* face, const FRBox& room) {
  const LoopGroup changed = face->body->journal->LoopsChangedSinceMark(face);
  const bool isPlain = !HasNewRoughEdge(face) && !MeetOthersInLine(changed);
  return HasSize(face, changed) && AreClosedAround(changed) && IsStillSound(face, room) &&
         (isPlain || IsStillValid(face, room));
}

/// Files have faces that never were sound, and stay so. Open CASCADE has to agree, as some look worse than they are.
bool AreAsSoundAsBefore(const FaceGroup& changed, const FRBox& room, TrialEdit& removal) {
  const auto isSound = [&](MDLFace* face) { return IsSoundFace(face, room); };
  const auto isValid = [&](MDLFace* face) { return IsStillValid(face, room); };
  FaceGroup unsound, invalid;
  std::copy_if(changed.begin(), changed.end(), std::back_inserter(unsound), std::not_fn(isSound));
  if (unsound.empty()) return true;
  std::copy_if(unsound.begin(), unsound.end(), std::back_inserter(invalid), std::not_fn(isValid));
  removal.TakeBack();
  const bool wereUnsound =
      std::all_of(unsound.begin(), unsound.end(), [&](MDLFace* face) { return face->live && !isSound(face); }) &&
      std::none_of(invalid.begin(), invalid.end(), isValid);
  return removal.Repeat() && wereUnsound;
}

bool IsSoundAfter(TrialEdit& removal, const MOD_BODY& body, const FRBox& room, Pieces pieces) {
  constexpr std::size_t kEnough = 8;
  const ChangedFaces faces = removal.Changed();
  if (body.num_faces() == 0 || !AreAsSoundAsBefore(faces.reshaped, room, removal)) return false;
  FaceGroup changed = faces.reshaped;
  changed.insert(changed.end(), faces.cleared.begin(), faces.cleared.end());
  FaceGroup judged = Bystanders(body, room, changed);
  if (!changed.empty()) judged.insert(judged.begin(), changed.front());
  return std::all_of(judged.begin(), judged.begin() + std::min(kEnough, judged.size()),
                     [&](MDLFace* face) { return IsBehind(body, MOD_FACE(face)); }) &&
         (changed.empty() || pieces == Pieces::any || HoldsTogether(body, changed, removal));
}

}  // namespace

bool RemoveSoundly(const FaceGroup& faces, const std::function<bool()>& remove, Pieces pieces) {
  const MOD_BODY body(faces.front()->body);
  TrialEdit removal(body);
  const bool isSound = Guarded([&] {
    const FRBox room = BoxOf(faces);
    const RoomToGrow roomToGrow(faces);  // one by one, they may run on a little each time
    const BevelsOnBump bevels(faces);
    const BrokenEdges breaks(faces);
    const SoundOutcome outcome(faces);
    return remove() && roomToGrow.HoldsAll() && !bevels.HaveRunOn() && !breaks.AreLeftAlone() &&
           IsSoundAfter(removal, body, room, pieces) && outcome.Holds();
  });
  if (isSound) removal.Keep();
  return isSound;
}

bool ChangeSoundly(const MOD_BODY& body, const FRBox& room, const std::function<bool()>& change) {
  TrialEdit trial(body);
  const bool isSound = Guarded([&] { return change() && IsSoundAfter(trial, body, room, Pieces::asBefore); });
  if (isSound) trial.Keep();
  return isSound;
}
