#include "modeler/healing/hollows/bores_across.h"

#include <algorithm>

#include "modeler/edits/edit.h"
#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/edges/gap_geometry.h"
#include "modeler/healing/hollows/mouths_in.h"
#include "modeler/healing/requests/quick_removal.h"
#include "modeler/records/guarded.h"

// The screw of a clamp has a wide hole on one side of the slit and a thread on the other. Once the slit is filled the
// wide one still ends at its former wall, and the narrow one runs on to there.

namespace {

Ball BallOver(const MDLLoop* mouth, const MDLFace* end) {
  const FRPosition from = MOD_COEDGE(mouth->start).mid_pos(), to = MOD_COEDGE(end->loops->start).mid_pos();
  return {from + (to - from) / 2, from.distance(to)};
}

bool RunOnTo(MDLFace* end, MDLLoop* mouth) {
  const Ball ball = BallOver(mouth, end);
  const FaceGroup gap{CoverMouth(mouth)};
  std::vector<GapRing> rings;
  if (!FindGapRings(gap, {gap.begin(), gap.end()}, rings) || rings.size() != 1 || !rings.front().arms.empty())
    return false;
  GapGeometry geometry(end->body, ball);
  GapRing there;
  there.face = end;
  GapPlan plan;
  plan.closed.emplace_back();
  if (!geometry.MeetAllRound(rings.front(), there, plan.closed.front())) return false;
  plan.extended = geometry.Extended();
  FaceGroup touched;
  return CloseGap(gap, rings, plan, touched);
}

bool RunBoresOn(const FaceGroup& walls) {
  std::vector<MDLLoop*> narrow = MouthsIn(walls);
  const auto wide = std::stable_partition(
      narrow.begin(), narrow.end(), [&](const MDLLoop* mouth) { return !SeesOneOf(walls, mouth->start->partner[0]); });
  FaceGroup ends;
  std::transform(wide, narrow.end(), std::back_inserter(ends), CoverMouth);
  narrow.erase(wide, narrow.end());
  for (MDLFace* end : ends)
    for (MDLLoop*& mouth : narrow)
      if (mouth && SeesOneOf({end}, mouth->start->partner[0])) {
        if (!RunOnTo(end, mouth)) return false;
        mouth = nullptr;
      }
  return !ends.empty();
}

}  // namespace

bool RemoveAcrossBores(const FaceGroup& walls) {
  EditScope scope(walls.front()->body);
  return Guarded([&] { return RunBoresOn(walls); }) && RemoveQuickly(walls) && scope.Keep();
}
