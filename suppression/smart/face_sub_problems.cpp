#include "suppression/smart/attempt.h"
#include "suppression/smart/coincidence.h"
#include "suppression/smart/extended_geometry.h"
#include "suppression/smart/external_angles.h"
#include "suppression/smart/solve_loop_hole.h"
#include "suppression/smart/steps.h"

namespace {

MOD_COEDGE CoedgeFrom(const MOD_EDGE& edge, const MOD_VERTEX& vertex) {
  return edge.coedge().GetStartVertex() == vertex ? edge.coedge() : edge.coedge().partner();
}
MOD_COEDGE CoedgeTo(const MOD_EDGE& edge, const MOD_VERTEX& vertex) {
  return edge.coedge().GetEndVertex() == vertex ? edge.coedge() : edge.coedge().partner();
}

/// Two holes that are closed together need one cover.
int JoinCovers(FRSmartRun& run, FRLoopHole& hole, FRLoopHole& other) {
  AFREntList<FRFACE> covers, joined;
  covers.Append(hole.startEdge->GetFeatureCoedge().owner_face());
  covers.Append(other.loopFace);
  if (!MergeInnerFaces(covers, joined, 0) || joined.Count() != 1) return 0;
  run.createdFaces.RemoveList(covers);
  run.createdFaces.Append(joined[0]);
  other.inProcess = true;
  return 1;
}

/// Extends the start edge to the opposite point and lets both trails begin there.
int DrawTrails(const FRSmartRun& run, FRLoopHoleResult& step, MOD_EDGE& extension) {
  const FRExternalEdge& start = *step.startEdge;
  const MOD_COEDGE feature = start.GetFeatureCoedge();
  MOD_VERTEX end;
  if (!MilEulerOperators::CreateEdgeAndVertex(feature.loop(), feature, extension, end)) return 0;
  const MOD_COEDGE arriving = CoedgeTo(extension, end);
  for (FRTrail* trail : {&step.right, &step.left})
    if (!MilEulerOperators::CreateEdgeAndVertex(arriving.loop(), arriving, trail->edge, trail->tip)) return 0;

  const MOD_VERTEX from = start.GetVertex();
  MilSetGeometry::SetVertexGeometry(end, from.get_point());
  ComputeExtendedEdgeGeometry(run, extension, start, from, !step.RunsBack());
  MilSetGeometry::SetVertexGeometry(end, step.opposite.point);
  for (FRTrail* trail : {&step.right, &step.left}) MilSetGeometry::SetVertexGeometry(trail->tip, step.opposite.point);
  step.right.coedge = CoedgeFrom(step.right.edge, step.right.tip);
  step.left.coedge = CoedgeTo(step.left.edge, step.left.tip);
  return 1;
}

/// When the opposite face is the next but one, the edge before it already runs where the
/// trail has to go.
void FollowEdgeBeside(const FRSmartRun& run, const FRExternalEdge& beside, const FRPosition& point, FRTrail& trail) {
  const MOD_CURVE curve = GetExternalEdgeGeometry(run, beside).curve;
  if (PassesThrough(curve, point, run.controls.PositionTolerance)) trail.curves.push_back(curve);
}

int FindTrailCurves(const FRSmartRun& run, const FRLoopHole& hole, FRLoopHoleResult& step) {
  const FROppositeResult& opposite = step.opposite;
  const int i = hole.IndexOf(step.startEdge), n = hole.Count();
  if (opposite.hole == &hole) {
    const int j = hole.IndexOf(opposite.face);
    if (j == (i + 1) % n) FollowEdgeBeside(run, *hole.edges[(i + 1) % n], opposite.point, step.right);
    if (j == (i + n - 2) % n) FollowEdgeBeside(run, *hole.edges[(i + n - 1) % n], opposite.point, step.left);
  }
  const auto complete = [&](FRTrail& trail, const FRExternalFace* face) {
    if (!trail.curves.empty()) return 1;
    FRSharpCurves sharp = ComputeSharpEdgeGeometry(run, face->face, opposite.face->face, opposite.point);
    trail.curves = std::move(sharp.curves);
    trail.iso = sharp.iso;
    return static_cast<int>(!trail.curves.empty());
  };
  return complete(step.right, step.startEdge->right) && complete(step.left, step.startEdge->left);
}

FRExternalEdge TrailingEdge(const FRLoopHoleResult& step, const FRTrail& trail, const MOD_COEDGE& coedge) {
  FRExternalEdge edge(coedge);
  edge.trailing = true;
  edge.parent = step.startEdge;
  edge.iso = trail.iso;
  return edge;
}
FRExternalEdge RightTrailingEdge(const FRLoopHoleResult& step) {
  return TrailingEdge(step, step.right, step.right.coedge.partner());
}
FRExternalEdge LeftTrailingEdge(const FRLoopHoleResult& step) {
  return TrailingEdge(step, step.left, step.left.coedge);
}

int ShrinkTrails(const FRLoopHoleResult& step) {
  return MilEulerOperators::DeleteEdgeMergeVertices(step.right.edge, step.right.tip) &&
         MilEulerOperators::DeleteEdgeMergeVertices(step.left.edge, step.left.tip);
}

void ChooseStart(const FRSmartRun& run, FRLoopHole& part) {
  if (run.controls.ComputeExternalEdgeFlag == 1) {
    part.ComputeExternalEdge();
  } else {
    part.startEdge = part.edges.front().get();
  }
}

/// The opposite face borders another hole: both become one, with the trails for a bridge.
int SolveJoined(FRSmartRun& run, FRLoopHole& hole, const FRLoopHoleResult& step) {
  FRLoopHole& other = *step.opposite.hole;
  const int i = hole.IndexOf(step.startEdge), n = hole.Count();
  const int j = other.IndexOf(step.opposite.face), m = other.Count();
  const bool isInner = other.edges.front()->IsDummy();
  FRLoopHole joined;
  joined.Add(LeftTrailingEdge(step));
  for (int k = 1; k <= m && !isInner; ++k) joined.Add(*other.edges[(j + k) % m]);
  const int right = joined.Count();
  joined.Add(RightTrailingEdge(step));
  for (int k = 1; k < n; ++k) joined.Add(*hole.edges[(i + k) % n]);
  for (int k = 0; k < (isInner ? 1 : m + 1); ++k) joined.Add(*other.faces[(j + k) % m]);
  for (int k = 0; k < n; ++k) joined.Add(*hole.faces[(i + k) % n]);
  joined.CloseRing();
  joined.forbidden = joined.faces[right].get();
  ChooseStart(run, joined);

  if (!UpdateExternalAnglesLoopDependent(step, joined) || !DeleteLoopHole(run, joined) || !ShrinkTrails(step)) return 0;
  hole.zeroEdges.AddUniqueList(joined.zeroEdges);
  hole.done = other.done = true;
  return 1;
}

/// One side of a hole that the trails have cut in two.
struct Part {
  FRLoopHole hole;
  const FRTrail* trail;
};

/// The smaller hole that begins with a trail and goes on from external edge `first` to `last`.
void Fill(const FRSmartRun& run, const FRLoopHole& whole, const FRExternalEdge& trail, int first, int last,
          FRLoopHole& part) {
  const int n = whole.Count();
  part.Add(trail);
  part.Add(*whole.faces[(first + n - 1) % n]);
  for (int k = first; k != (last + 1) % n; k = (k + 1) % n) {
    part.Add(*whole.edges[k]);
    part.Add(*whole.faces[k]);
  }
  part.CloseRing();
  ChooseStart(run, part);
}

/// With backtracking, a part that can't be closed gets a second chance with its trail
/// running the other way.
int SolvePart(FRSmartRun& run, Part& part) {
  if (run.controls.BacktrackFlag != 1) return DeleteLoopHole(run, part.hole);
  {
    FRAttempt attempt(run);
    if (DeleteLoopHole(run, part.hole)) return attempt.Keep();
  }
  const FREdgeCurve& chosen = part.trail->chosen;
  MilSetGeometry::SetEdgeGeometry(part.trail->edge, chosen.curve, !chosen.sense);
  return DeleteLoopHole(run, part.hole);
}

int SolveSplit(FRSmartRun& run, FRLoopHole& hole, const FRLoopHoleResult& step) {
  const int i = hole.IndexOf(step.startEdge), n = hole.Count(), j = hole.IndexOf(step.opposite.face);
  Part right{{}, &step.right}, left{{}, &step.left};
  Fill(run, hole, RightTrailingEdge(step), (i + 1) % n, j, right.hole);
  Fill(run, hole, LeftTrailingEdge(step), (j + 1) % n, (i + n - 1) % n, left.hole);
  const bool rightFirst = !UpdateExternalAngles(step, right.hole, left.hole) || right.hole.Count() <= left.hole.Count();
  if (!SolvePart(run, rightFirst ? right : left) || !SolvePart(run, rightFirst ? left : right)) return 0;
  if (!ShrinkTrails(step)) return 0;
  hole.zeroEdges.AddUniqueList(right.hole.zeroEdges);
  hole.zeroEdges.AddUniqueList(left.hole.zeroEdges);
  hole.done = true;
  return 1;
}

}  // namespace

int SolveFaceSubProblems(FRSmartRun& run, FRLoopHole& hole, const FROppositeResult& opposite) {
  FRLoopHoleResult step{hole.startEdge, opposite, {}, {}};
  if (opposite.hole != &hole && !JoinCovers(run, hole, *opposite.hole)) return 0;
  MOD_EDGE extension;
  if (!DrawTrails(run, step, extension) || !FindTrailCurves(run, hole, step) || !ComputeEdgeSense(step)) return 0;
  if (!(opposite.hole == &hole ? SolveSplit(run, hole, step) : SolveJoined(run, hole, step))) return 0;
  if (Coincide(step.startEdge->GetVertex().get_point(), opposite.point)) hole.zeroEdges.AddUnique(extension);
  return 1;
}
