#include "suppression/smart/coincidence.h"
#include "suppression/smart/extended_geometry.h"
#include "suppression/smart/external_angles.h"
#include "suppression/smart/face_checks.h"
#include "suppression/smart/solve_loop_hole.h"
#include "suppression/smart/steps.h"

// A feature that cut through an edge leaves its two ends pointing at each other across the
// hole. One new edge on their common curve joins them and divides the cover between the two
// surfaces.

namespace {

void ReverseAlongCurve(const MOD_EDGE& edge) {
  MilSetGeometry::SetEdgeGeometry(edge, edge.geometry(), !edge.sense());
}

/// The curve's tangent nearest to a point, in the direction in which the edge arrives there.
FRUnitVector TangentAt(const FRExternalEdge& edge, const FREdgeCurve& geometry, const FRPosition& point) {
  double t = 0;
  FRUnitVector tangent;
  geometry.curve.GetParam(point, t);
  geometry.curve.GetTangent(t, tangent);
  return edge.coedge.sense() == geometry.sense ? tangent : -tangent;
}

double DistanceFrom(const FRBox& box, const FRPosition& p) {
  const auto beyond = [](double low, double high, double x) { return std::max({low - x, x - high, 0.0}); };
  return FRVector(beyond(box.low().x(), box.high().x(), p.x()), beyond(box.low().y(), box.high().y(), p.y()),
                  beyond(box.low().z(), box.high().z(), p.z()))
      .len();
}

/// How far from the gap the middle of the way round a closed curve lies that rises from `t1` to `t2`.
double Detour(const FRBox& gap, const MOD_CURVE& curve, const FRInterval& range, double t1, double t2) {
  const double middle = (t1 + (t1 <= t2 ? t2 : t2 + range.length())) / 2;
  FRPosition point;
  curve.eval_position(middle > range.high() ? middle - range.length() : middle, point);
  return DistanceFrom(gap, point);
}

/// Whether the way along the curve from one trail to the other is the way it points.
bool PointsTowards(const FRSmartRun& run, const FRExternalEdge& start, const FREdgeCurve& geometry,
                   const FRPosition& to, bool flipped) {
  const FRPosition from = start.GetVertex().get_point();
  const bool along = start.coedge.sense() == geometry.sense;
  FRInterval range;
  double t1 = 0, t2 = 0;
  geometry.curve.getInterval(range);
  geometry.curve.GetParam(from, t1);
  geometry.curve.GetParam(to, t2);
  if (IsClosed(geometry.curve)) {
    // Where the curve starts need not be outside a face that goes all round. A gap takes less than half of it;
    // of two halves the one is missing that lies nearer to what is removed.
    const double turn = t1 <= t2 ? t2 - t1 : t2 - t1 + range.length(), half = range.length() / 2;
    if (std::abs(turn - half) > FR_RESANG * half) return (turn < half) == along;
    const double rising = Detour(run.gap, geometry.curve, range, t1, t2);
    const double falling = Detour(run.gap, geometry.curve, range, t2, t1);
    if (std::abs(rising - falling) > FR_RESABS) return (rising < falling) == along;
  }
  const auto atSeam = [&](double t) {
    return std::abs(t - range.low()) < FR_RESABS || std::abs(t - range.high()) < FR_RESABS;
  };
  if (!IsClosed(geometry.curve) || (!atSeam(t1) && !atSeam(t2))) return (t1 <= t2) == along;
  FRUnitVector tangent;
  geometry.curve.GetTangent(t1, tangent);
  return !flipped || ((to - from) % tangent >= 0) == along;
}

/// The two ends must run towards each other. Trails, whose direction was only a guess, are
/// turned where needed.
int CheckCodefinedEdges(const FRSmartRun& run, const FRExternalEdge& start, const FRExternalEdge& opposite) {
  const FRPosition from = start.GetVertex().get_point(), to = opposite.GetVertex().get_point();
  if (start.GetEdge() == opposite.GetEdge() || Coincide(from, to)) return 1;
  const FREdgeCurve startCurve = GetExternalEdgeGeometry(run, start);
  const FREdgeCurve oppositeCurve = GetExternalEdgeGeometry(run, opposite);
  if (!PassesThrough(oppositeCurve.curve, from, run.controls.PositionTolerance)) return 0;
  const bool startOverlaps = !start.trailing && start.GetEdge().is_on_edge(to);
  const bool oppositeOverlaps = !opposite.trailing && opposite.GetEdge().is_on_edge(from);
  const double sameWay = TangentAt(start, startCurve, from) % TangentAt(opposite, oppositeCurve, from);
  const bool flip = (startOverlaps == oppositeOverlaps ? sameWay : -sameWay) > 0;
  if (flip) {
    if (!start.trailing && !opposite.trailing) return 0;
    ReverseAlongCurve(opposite.trailing ? opposite.GetEdge() : start.GetEdge());
  }
  if (start.trailing && opposite.trailing && !PointsTowards(run, start, startCurve, to, flip)) {
    ReverseAlongCurve(opposite.GetEdge());
    ReverseAlongCurve(start.GetEdge());
  }
  return 1;
}

/// A face with a seam, or with a corner between two faces of the body, still misses edges.
bool IsCreatedFaceComplete(const FRSmartRun& run, const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.GetAllCoedges(coedges);
  for (int i = 0; i < coedges.num_ents(); ++i) {
    const MOD_COEDGE coedge(coedges[i]);
    const MOD_FACE across = coedge.owner_face_partner(), next = coedge.next().owner_face_partner();
    if (across == face) return false;
    if (across != next && run.baseFaces.Contains(across) && run.baseFaces.Contains(next)) return false;
  }
  return true;
}

/// The source's surface. Where the new face folds back over the source it looks the other way.
int SetCodefinedGeometry(const MOD_FACE& target, const MOD_FACE& source) {
  int sense = source.sense();
  MODENT_LIST coedges;
  target.GetAllCoedges(coedges);
  for (int i = 0; i < coedges.num_ents(); ++i) {
    const MOD_COEDGE coedge(coedges[i]);
    if (coedge.owner_face_partner() == source || HasCoincidentEnds(coedge)) continue;
    if (!source.isOnFace(coedge.mid_pos(), 1)) continue;
    sense = !sense;
    break;
  }
  return MilSetGeometry::SetFaceGeometry(target, source.geometry(), sense);
}

struct Side {
  AFREntList<FRFACE> faces;
  AFREntList<FREDGE> edges;
};

/// Loops that a split left on the wrong one of two faces follow the edges and faces beside them.
int AssignLoops(const MOD_FACE& from, const MOD_FACE& to, const Side& side) {
  MODENT_LIST loops;
  if (from.all_loops(loops) < 2) return 1;
  for (int i = 0; i < loops.num_ents(); ++i) {
    const MOD_LOOP loop(loops[i]);
    MODENT_LIST coedges;
    loop.all_coedges(coedges);
    bool touchesTarget = false, belongs = false;
    for (int k = 0; k < coedges.num_ents(); ++k) {
      const MOD_COEDGE coedge(coedges[k]);
      touchesTarget |= coedge.owner_face_partner() == to;
      belongs |= side.faces.Contains(coedge.owner_face_partner()) || side.edges.Contains(coedge.edge());
    }
    if (!touchesTarget && belongs && !MilEulerOperators::TransferLoop(loop, to)) return 0;
  }
  return 1;
}

Side SideBetween(const FRLoopHole& hole, int first, int last) {
  Side side;
  for (int k = (first + 1) % hole.Count(); k != last; k = (k + 1) % hole.Count())
    side.edges.AddUnique(hole.edges[k]->GetEdge());
  side.faces.Append(hole.edges[first]->right->face);
  side.faces.AddUnique(hole.edges[last]->left->face);
  return side;
}

/// With backtracking the host judges every complete solution.
int AcceptsSolution(const FRSmartRun& run) {
  for (const MOD_FACE face : run.createdFaces)
    if (face.geometry().isNULL()) return 1;
  return afr_notify_application(FRMsg::FR_SUPPRESSION_POST_SUPPRESS, nullptr);
}

int GiveSurface(const FRSmartRun& run, const MOD_FACE& face, const MOD_FACE& source) {
  if (!IsCreatedFaceComplete(run, face)) return 1;
  if (!SetCodefinedGeometry(face, source)) return 0;
  return run.controls.BacktrackFlag != 1 || CheckCreatedFace(face);
}

int CreateCodefinedEdge(FRSmartRun& run, FRLoopHole& hole, const FROppositeResult& opposite) {
  const FRExternalEdge &start = *hole.startEdge, &end = *opposite.edge;
  if (!CheckCodefinedEdges(run, start, end)) return 0;
  const MOD_VERTEX from = start.GetVertex(), to = end.GetVertex();
  const MOD_LOOP loop = start.GetFeatureCoedge().loop(), otherLoop = end.GetFeatureCoedge().loop();
  const MOD_FACE cover = loop.face();
  const bool splits = loop == otherLoop;
  MOD_EDGE edge;
  const int drawn = splits ? MilEulerOperators::CreateEdgeSplitFaces(loop, from, to, edge)
                           : MilEulerOperators::CreateEdgeMergeLoops(loop, otherLoop, from, to, edge);
  if (!drawn || !ComputeExtendedEdgeGeometry(run, edge, start, from, opposite.distance > 0)) return 0;

  const MOD_COEDGE coedge = edge.coedge().GetStartVertex() == from ? edge.coedge() : edge.coedge().partner();
  const MOD_FACE leftFace = coedge.owner_face(), rightFace = coedge.owner_face_partner();
  run.createdFaces.Remove(cover);
  run.createdFaces.AddUnique(leftFace);
  run.createdFaces.AddUnique(rightFace);
  if (edge.length() < FR_KERN_RESABS) hole.zeroEdges.AddUnique(edge);

  const int i = hole.IndexOf(&start), j = hole.IndexOf(&end);
  if (splits && !(AssignLoops(rightFace, leftFace, SideBetween(hole, j, i)) &&
                  AssignLoops(leftFace, rightFace, SideBetween(hole, i, j))))
    return 0;
  if (!GiveSurface(run, leftFace, start.left->face) || !GiveSurface(run, rightFace, start.right->face)) return 0;
  return run.controls.BacktrackFlag != 1 || AcceptsSolution(run);
}

/// The smaller hole strictly between two external edges. Its last face stands for the one on
/// the same surface beyond the new edge, too.
void FillBetween(const FRLoopHole& whole, int first, int last, FRLoopHole& part) {
  const int n = whole.Count();
  for (int k = (first + 1) % n; k != last; k = (k + 1) % n) {
    part.Add(*whole.edges[k]);
    part.Add(*whole.faces[k]);
  }
  if (part.Count() == 0) return;
  part.CloseRing();
  part.faces.back()->faces.AddUnique(whole.faces[first]->face);
  part.startEdge = part.edges.front().get();
}

}  // namespace

int SolveCodefinedSubProblems(FRSmartRun& run, FRLoopHole& hole, const FROppositeResult& opposite) {
  if (opposite.hole != &hole || !CreateCodefinedEdge(run, hole, opposite)) return 0;
  const int i = hole.IndexOf(hole.startEdge), j = hole.IndexOf(opposite.edge);
  FRLoopHole parts[2];
  FillBetween(hole, i, j, parts[0]);
  FillBetween(hole, j, i, parts[1]);
  for (FRLoopHole& part : parts)
    if (!CloseExternalAngles(part)) return 0;
  const int smaller = parts[1].Count() < parts[0].Count();
  for (FRLoopHole* part : {&parts[smaller], &parts[1 - smaller]}) {
    if (part->Count() > 0 && !DeleteLoopHole(run, *part)) return 0;
    hole.zeroEdges.AddUniqueList(part->zeroEdges);
  }
  hole.done = true;
  return 1;
}
