#include "fr/topology.h"
#include "suppression/smart/bands.h"
#include "suppression/smart/extended_geometry.h"
#include "suppression/smart/external_angles.h"
#include "suppression/smart/steps.h"

// The faces are covered first, each cover makes a hole of its own, and the holes are then
// closed one after the other.

namespace {

/// Holes with a single edge come last: others may close them along the way.
int CreateHoles(FRSmartRun& run, const AFREntList<FRFACE>& covers) {
  auto& holes = run.loopHoles;
  holes.clear();
  for (const FRFACE& cover : covers) {
    std::unique_ptr<FRLoopHole> hole = CreateLoopHole(run, cover);
    if (!hole) return 0;
    holes.insert(hole->Count() == 1 ? holes.end() : holes.begin(), std::move(hole));
  }
  return 1;
}

int Prepare(FRSmartRun& run, FRLoopHole& hole) {
  for (const auto& edge : hole.edges) {
    if (edge->IsDummy()) continue;
    hole.startEdge = edge.get();
    break;
  }
  ComputeExternalAngles(hole);
  if (hole.startEdge && !ExtendSurfaces(run, hole)) return 0;
  return SplitDegeneracies(hole);
}

int CloseHoles(FRSmartRun& run) {
  for (const auto& hole : run.loopHoles) {
    if (!Prepare(run, *hole)) return 0;
    if (!hole->startEdge && !ClosesByItself(*hole)) run.joinsHoles = true;
  }
  for (const auto& hole : run.loopHoles) {
    if (hole->done) continue;
    hole->inProcess = true;
    if (!DeleteLoopHole(run, *hole) || !MakeDegeneracies(run, *hole)) return 0;
  }
  return 1;
}

}  // namespace

int DeleteFaces(FRSmartRun& run, const AFREntList<FRFACE>& feature) {
  AFREntList<FRFACE> faces = feature, covers;
  run.gap = FRFaceUtil::GetUnionBox(feature);
  if (!CloseBands(run, faces)) return 0;
  if (faces.Count() == 0) return 1;
  if (!MergeInnerFaces(faces, covers, 1)) return 0;
  run.createdFaces.AddList(covers);
  const int closed = CreateHoles(run, covers) && CloseHoles(run);
  run.loopHoles.clear();
  return closed;
}
