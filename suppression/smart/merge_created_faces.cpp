#include "fr/topology/region.h"
#include "suppression/smart/coincidence.h"
#include "suppression/smart/steps.h"

// The new faces continue the surfaces around the hole, so each is taken in by the face
// across its border. The edges that ran into the hole then meet end to end and are joined.

namespace {

using Coedges = AFREntList<FRCOEDGE>;

/// Whether only two edges meet where the coedge ends.
bool EndsBetweenTwoEdges(const MOD_COEDGE& coedge) {
  return coedge.partner().previous() == coedge.next().partner();
}

struct Border {
  Coedges coedges, external;
};

std::vector<Border> BordersOf(const AFREntList<FRFACE>& faces) {
  std::vector<Border> borders;
  const FRRegion region(faces);
  for (const FRBoundary* boundary : region.GetOuterLoops()) {
    Border& border = borders.emplace_back();
    boundary->GetBoundaryCoedges(border.coedges);
    boundary->GetExternalCoedges(border.external);
  }
  return borders;
}

void JoinBorderEdges(FRSmartRun& run, const Border& border) {
  for (const MOD_COEDGE coedge : border.coedges) {
    run.mergeEdges.Remove(coedge.edge());
    const bool isRingOfTwo = coedge.next() == coedge.previous() && border.external.Count() == 0;
    if (coedge.is_live() && EndsBetweenTwoEdges(coedge) && !isRingOfTwo)
      MilEulerOperators::DeleteVertexMergeEdges(coedge.GetEndVertex(), coedge.next().edge());
  }
}

/// Strikes a created face off the lists before the face across takes it in.
void Forget(FRSmartRun& run, const MOD_FACE& created, const MOD_FACE& absorbing) {
  if (run.baseFaces.Remove(created)) {
    run.reshapedFaces.Remove(created);
    run.mergeFaces.Remove(created);
    run.mergeFaces.AddUnique(absorbing);
  }
  run.createdFaces.Remove(created);
}

int DropEdgeInside(const MOD_EDGE& edge) {
  MOD_LOOP split;
  return MilEulerOperators::DeleteEdgeSplitLoop(edge, split);
}

/// Two faces of the body that become one, as the halves of a shaft, may meet elsewhere too.
AFREntList<FREDGE> OtherEdgesBetween(const FRSmartRun& run, const MOD_FACE& created, const MOD_FACE& across) {
  AFREntList<FREDGE> edges;
  MODENT_LIST coedges;
  if (run.baseFaces.Contains(created)) created.GetAllCoedges(coedges);
  for (int i = 0; i < coedges.num_ents(); ++i)
    if (MOD_COEDGE(coedges[i]).owner_face_partner() == across) edges.AddUnique(MOD_COEDGE(coedges[i]).edge());
  return edges;
}

int MergeAcross(FRSmartRun& run, const MOD_COEDGE& coedge) {
  const MOD_FACE created = coedge.owner_face(), across = coedge.owner_face_partner();
  if (created == across) return DropEdgeInside(coedge.edge());
  const AFREntList<FREDGE> inside = OtherEdgesBetween(run, created, across);
  Forget(run, created, across);
  if (!MilEulerOperators::DeleteEdgeMergeFaces(coedge.edge(), created)) return 0;
  for (const MOD_EDGE edge : inside)
    if (edge.is_live() && !DropEdgeInside(edge)) return 0;
  return 1;
}

int MergeBorder(FRSmartRun& run, const Border& border) {
  if (border.external.Count() == 0) {
    const MOD_COEDGE ring(border.coedges[0]);
    if (!ring.is_live()) return 1;
    const MOD_FACE created = ring.owner_face();
    Forget(run, created, ring.owner_face_partner());
    return MilEulerOperators::DeleteRingEdgeMergeFaces(ring.edge(), created);
  }
  for (const MOD_COEDGE coedge : border.coedges)
    if (coedge.is_live() && !MergeAcross(run, coedge)) return 0;
  return 1;
}

/// Pieces of a fitted curve agree no better than splines do.
bool LieOnOneClosedCurve(const MOD_EDGE& edge, const MOD_EDGE& other) {
  MOD_CURVE whole = edge.geometry().copy();
  mil_modeler->SetMaxLimits(whole);
  return IsClosed(whole) && PassesThrough(whole, other.mid_pos(), FR_SPLINE_POS_TOL);
}

/// The next edge leads back over this one: the hole was closed nearer than where the edge ended.
bool RunsBack(const MOD_COEDGE& coedge, const MOD_COEDGE& next) {
  return coedge.GetStartVertex() != next.GetEndVertex() && next.edge().is_on_edge(coedge.mid_pos());
}

int ShrinkToPoint(FRSmartRun& run, const MOD_COEDGE& coedge) {
  const MOD_VERTEX kept = coedge.GetEndVertex();
  const MOD_EDGE edge = coedge.edge();
  run.externalEdges.Remove(edge);
  run.mergeVertices.AddUnique(kept);
  return MilEulerOperators::DeleteEdgeMergeVertices(edge, coedge.GetStartVertex());
}

/// Joins the edge with the next one when they separate the same faces. The last gap of a
/// circle that was cut closes it again; any other ring keeps its corners.
int JoinWithNext(FRSmartRun& run, const MOD_COEDGE& coedge) {
  const MOD_COEDGE next = coedge.next();
  if (next == coedge || !EndsBetweenTwoEdges(coedge) || !run.externalEdges.Contains(coedge.edge())) return 1;
  const bool closes = Coincide(coedge.start_pos(), next.end_pos()), runsBack = closes && RunsBack(coedge, next);
  if (closes && !runsBack && !LieOnOneClosedCurve(coedge.edge(), next.edge())) return 1;
  run.mergeEdges.Remove(next.edge());
  run.externalEdges.Remove(next.edge());
  if (!MilEulerOperators::DeleteVertexMergeEdges(coedge.GetEndVertex(), coedge.edge())) return 0;
  return !runsBack || ShrinkToPoint(run, coedge);
}

void CollapseWithoutLength(FRSmartRun& run, const MOD_COEDGE& coedge) {
  const bool hasLength = !HasCoincidentEnds(coedge) || coedge.edge().length() > FR_KERN_RESABS;
  if (coedge.next() == coedge || hasLength) return;
  if (coedge.owner_face_partner() == coedge.previous().owner_face_partner()) ShrinkToPoint(run, coedge);
}

}  // namespace

int MergeCreatedFaces(FRSmartRun& run) {
  const AFREntList<FRFACE> created = run.createdFaces;
  for (const MOD_FACE face : created) {
    MODENT_LIST edges;
    face.all_edges(edges);
    for (int i = 0; i < edges.num_ents(); ++i) run.mergeEdges.AddUnique(edges[i]);
  }
  for (const Border& border : BordersOf(created)) JoinBorderEdges(run, border);

  Coedges external;
  for (const Border& border : BordersOf(created)) {
    external.AddList(border.external);
    if (!MergeBorder(run, border)) return 0;
  }
  for (const MOD_COEDGE coedge : external)
    if (coedge.is_live() && !JoinWithNext(run, coedge)) return 0;
  for (const MOD_COEDGE coedge : external)
    if (coedge.is_live()) CollapseWithoutLength(run, coedge);
  return 1;
}
