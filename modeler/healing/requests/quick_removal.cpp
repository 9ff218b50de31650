#include "modeler/healing/requests/quick_removal.h"

#include <algorithm>

#include "modeler/edits/edit.h"
#include "modeler/healing/checks/trusted_removal.h"
#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/edges/run_edges_on.h"
#include "modeler/healing/requests/face_groups.h"
#include "modeler/healing/requests/removal_request.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"

namespace {

bool GiveTipsBack(const FaceGroup& faces, const JudgeClosing& judge) {
  const FaceSet set(faces.begin(), faces.end());
  const std::vector<MDLLoop*> border = BorderLoops(faces, set);
  const auto isCone = [](const MDLLoop* loop) { return FormOf(loop->face).kind == MILSurfaceType::cone; };
  if (std::none_of(border.begin(), border.end(), isCone)) return false;  // the check takes longer than the rest
  const ClosingCheck check(faces, DirectionOfGap(faces, BorderTells::always));
  return RemoveBy([&](FaceGroup& touched) { return DropLoopsUpToTips(faces, set, touched); }, check, judge);
}

}  // namespace

bool RemoveQuickly(const FaceGroup& faces, const JudgeClosing& judge) {
  {
    EditScope scope(faces.front()->body);
    if (Guarded([&] { return DropLoops(faces, FaceSet(faces.begin(), faces.end())); })) return scope.Keep();
  }
  return GiveTipsBack(faces, judge) || RunEdgesOn(faces, judge);
}

bool DeleteFacesQuickly(const MOD_BODY& handle, const MODENT_LIST& list, const JudgeClosing& judge, Pieces pieces) {
  MDLBody* const body = Live(handle);
  if (!body) return false;
  const FaceGroup faces = LiveFaces(body, list);
  if (faces.empty() || static_cast<int>(faces.size()) == body->faces.count) return false;
  const RemovalRequest request(handle, list, pieces == Pieces::any ? kInPieces : kQuickly);
  if (request.WasRefused()) return false;
  const auto remove = [&](const FaceGroup& group) { return RemoveQuickly(group, judge); };
  if (RemoveSoundly(
          faces, [&] { return RemoveInTurn(body, GroupsOf(faces), remove); }, pieces))
    return true;
  if (!judge) request.NoteRefusal();  // who judged may do otherwise next time
  return false;
}
