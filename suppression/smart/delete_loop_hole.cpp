#include "suppression/smart/attempt.h"
#include "suppression/smart/opposite_search.h"
#include "suppression/smart/solve_loop_hole.h"
#include "suppression/smart/steps.h"

namespace {

int SolveDelfaceProblem(FRSmartRun& run, FRLoopHole& hole, const FROppositeResult& opposite) {
  try {
    return opposite.IsFace() ? SolveFaceSubProblems(run, hole, opposite)
                             : SolveCodefinedSubProblems(run, hole, opposite);
  } catch (...) {
    return 0;
  }
}

}  // namespace

int DeleteLoopHole(FRSmartRun& run, FRLoopHole& hole) {
  if (!hole.startEdge) return DeleteInnerLoopHole(hole);
  const std::vector<FROppositeResult> candidates = FindOppositeEntity(run, hole);
  if (candidates.empty()) return 0;
  if (run.controls.BacktrackFlag != 1) return SolveDelfaceProblem(run, hole, candidates.front());
  for (const FROppositeResult& opposite : candidates) {
    FRAttempt attempt(run);
    if (SolveDelfaceProblem(run, hole, opposite)) return attempt.Keep();
  }
  return 0;
}
