#include "modeler/edits/edge_range.h"
#include "modeler/euler/euler_rings.h"
#include "modeler/records/guarded.h"

// Edges that shrink to a vertex, and vertices that vanish between two edges.

namespace {

/// Takes the edge out of the rings on both sides. A loop of nothing else ends, and so does
/// a face that is left without any: its neighbour closes over it.
void TakeOutOfRings(MDLEdge* edge) {
  while (!edge->coedges.empty()) {
    MDLCoEdge* side = edge->coedges.back();
    MDLLoop* loop = side->loop;
    MDLFace* face = loop->face;
    TakeOutOfRing(side);
    Kill(side);
    if (loop->start) continue;
    Kill(loop);
    const bool hasNeighbour = !edge->coedges.empty() && edge->coedges[0]->loop->face != face;
    if (!face->loops && hasNeighbour) Kill(face);
  }
}

/// On both sides the ring passes from one edge to the other at the vertex.
bool ContinueEachOther(const MDLEdge* a, const MDLEdge* b, const MDLVertex* vertex) {
  if (a->coedges.size() != b->coedges.size()) return false;
  for (const MDLCoEdge* side : a->coedges)
    if ((EndOf(side) == vertex ? side->next : side->previous)->edge != b) return false;
  return true;
}

/// What the edge is made of, in its own direction or against it.
std::vector<CurveStretch> StretchesOf(const MDLEdge* edge, bool forwards) {
  std::vector<CurveStretch> stretches = edge->joined;
  if (stretches.empty() && edge->curve) stretches = {{*edge->curve, edge->t0, edge->t1}};
  if (forwards) return stretches;
  std::reverse(stretches.begin(), stretches.end());
  for (CurveStretch& stretch : stretches) std::swap(stretch.from, stretch.to);
  return stretches;
}

/// Lets the edge's range run on to the vertex where `other` ended. When its curve does not
/// go there, the edge remembers both curves for whoever sets its geometry again.
void RunOnOver(MDLEdge* edge, const MDLEdge* other, bool behindEnd, bool sameWay, const MDLVertex* far) {
  if (edge->curve && edge->joined.empty() && (!far->placed || GapTo(*edge->curve, far) <= AllowedGap(far))) {
    const bool isPoint = IsPoint(edge) && (!other->curve || IsPoint(other));
    if (const auto range = RangeOn(*edge->curve, edge->along, edge, isPoint)) return SetRange(edge, *range);
  }
  std::vector<CurveStretch> first = StretchesOf(edge, true), second = StretchesOf(other, sameWay);
  if (!behindEnd) first.swap(second);
  first.insert(first.end(), second.begin(), second.end());
  edge->joined = std::move(first);
}

}  // namespace

int MilEulerOperators::DeleteEdgeMergeVertices(const MOD_EDGE& e, const MOD_VERTEX& gone) {
  MDLEdge* edge = Live(e);
  MDLVertex* vertex = Live(gone);
  if (!edge || !vertex || !IsManifold(edge) || (edge->start != vertex && edge->end != vertex)) return 0;
  if (IsClosed(edge) && HasLength(edge)) return 0;
  EditScope edit(edge->body);

  MDLVertex* kept = edge->start == vertex ? edge->end : edge->start;
  TakeOutOfRings(edge);
  Kill(edge);
  if (kept != vertex) MoveEdges(vertex, kept);
  KillIfFree(vertex);
  KillIfFree(kept);
  return edit.Keep();
}

int MilEulerOperators::DeleteVertexMergeEdges(const MOD_VERTEX& gone, const MOD_EDGE& kept) {
  MDLVertex* vertex = Live(gone);
  MDLEdge* edge = Live(kept);
  if (!vertex || !edge || !IsManifold(edge) || (edge->start != vertex && edge->end != vertex)) return 0;
  if (vertex->edges.size() == 1 && IsClosed(edge)) {
    EditScope edit(edge->body);
    SetEnds(edge, nullptr, nullptr);
    Kill(vertex);
    return edit.Keep();
  }
  if (vertex->edges.size() != 2) return 0;
  MDLEdge* other = vertex->edges[vertex->edges[0] == edge ? 1 : 0];
  if (IsClosed(edge) || IsClosed(other) || !ContinueEachOther(edge, other, vertex)) return 0;
  EditScope edit(edge->body);

  return Guarded([&] {
    const bool behindEnd = edge->end == vertex, otherBegins = other->start == vertex;
    MDLVertex* far = otherBegins ? other->end : other->start;
    TakeOutOfRings(other);
    SetEnd(edge, !behindEnd, far);
    RunOnOver(edge, other, behindEnd, behindEnd == otherBegins, far);
    Kill(other);
    Kill(vertex);
    return edit.Keep();
  });
}
