#include "modeler/construction/stitch.h"

#include <BRepCheck_Analyzer.hxx>
#include <algorithm>
#include <unordered_set>

#include "modeler/bodies/volume_checks.h"
#include "modeler/edits/copy_contents.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/check_face.h"
#include "modeler/records/guarded.h"
#include "modeler/transfer/transfer.h"

// Sewing without turning faces to fit: a set of sheets that is turned the wrong way must
// come out with negative volume, since callers reject it by that.

namespace {

// Borders of sheets that were cut or extended on their own agree no better than this.
constexpr double kGap = 1e-5;

std::vector<MDLEdge*> OpenEdges(const MDLBody* body) {
  std::vector<MDLEdge*> open;
  for (MDLEdge* edge : InOrder(body->edges))
    if (IsOpen(edge)) open.push_back(edge);
  return open;
}

void ReplaceVertex(MDLVertex* gone, MDLVertex* kept) {
  MoveEdges(gone, kept);
  Kill(gone);
}

/// One vertex for each place where open edges end. Sorted along x, so that only near
/// ones are compared.
void MergeVertices(const MDLBody* body) {
  std::vector<MDLVertex*> ends;
  std::unordered_set<MDLVertex*> seen;
  for (const MDLEdge* edge : OpenEdges(body))
    for (MDLVertex* vertex : {edge->start, edge->end})
      if (vertex && seen.insert(vertex).second) ends.push_back(vertex);
  std::stable_sort(ends.begin(), ends.end(),
                   [](const MDLVertex* a, const MDLVertex* b) { return a->point.x() < b->point.x(); });
  for (std::size_t i = 0; i < ends.size(); ++i) {
    if (!ends[i]) continue;
    for (std::size_t j = i + 1; j < ends.size(); ++j) {
      if (!ends[j]) continue;
      if (ends[j]->point.x() - ends[i]->point.x() > kGap) break;
      if (!POSEQ(ends[i]->point, ends[j]->point, kGap)) continue;
      ReplaceVertex(ends[j], ends[i]);
      ends[j] = nullptr;
    }
  }
}

/// Files have edges shorter than the gap, whose ends are now one: nothing lies on them.
void DropSplinters(const MDLBody* body) {
  for (MDLEdge* edge : OpenEdges(body)) {
    MDLCoEdge* const coedge = edge->coedges.front();
    if (edge->start != edge->end || coedge->next == coedge || MOD_EDGE(edge).length() > kGap) continue;
    TakeOutOfRing(coedge);
    Kill(coedge);
    Kill(edge);
  }
}

/// A vertex that ends other open edges and lies inside this one, if any.
MDLVertex* ForeignVertex(const MDLEdge* edge, const std::vector<MDLVertex*>& ends) {
  const MOD_EDGE handle(const_cast<MDLEdge*>(edge));
  FRBox box;
  handle.GetBox(box);
  box.expand(kGap);
  for (MDLVertex* vertex : ends) {
    if (vertex == edge->start || vertex == edge->end || !(box >> vertex->point)) continue;
    FRPosition foot;
    if (handle.getClosestPointOn(vertex->point, foot) && POSEQ(foot, vertex->point, kGap)) return vertex;
  }
  return nullptr;
}

/// Divides every open edge where others end on it, so that both sides of a border have
/// the same pieces.
bool DivideAlike(const MDLBody* body) {
  std::vector<MDLVertex*> ends;
  std::vector<MDLEdge*> open = OpenEdges(body);
  std::unordered_set<MDLVertex*> seen;
  for (const MDLEdge* edge : open)
    for (MDLVertex* vertex : {edge->start, edge->end})
      if (vertex && seen.insert(vertex).second) ends.push_back(vertex);

  while (!open.empty()) {
    MDLEdge* edge = open.back();
    MDLVertex* vertex = ForeignVertex(edge, ends);
    if (!vertex) {
      open.pop_back();
      continue;
    }
    MOD_VERTEX cut;
    MOD_EDGE piece;
    if (!MilEulerOperators::CreateVertexSplitEdge(MOD_COEDGE(edge->coedges.front()), cut, piece)) return false;
    MilSetGeometry::SetVertexGeometry(cut, vertex->point);
    if (piece.data()->curve) {
      MilSetGeometry::SetEdgeGeometry(piece, piece.geometry(), piece.sense());
    } else {
      MilSetGeometry::SetEdgeGeometry(piece, MOD_EDGE(edge).geometry().copy(), edge->along);
      MilSetGeometry::SetEdgeGeometry(MOD_EDGE(edge), MOD_EDGE(edge).geometry().copy(), edge->along);
    }
    ReplaceVertex(cut.data(), vertex);
    open.push_back(piece.data());
  }
  return true;
}

bool LieOnEachOther(const MDLEdge* a, const MDLEdge* b) {
  const bool sameEnds = (a->start == b->start && a->end == b->end) || (a->start == b->end && a->end == b->start);
  if (!sameEnds) return false;
  const MOD_EDGE first(const_cast<MDLEdge*>(a)), second(const_cast<MDLEdge*>(b));
  FRPosition foot;
  return second.getClosestPointOn(first.mid_pos(), foot) &&
         POSEQ(foot, first.mid_pos(), std::max(kGap, a->tolerance + b->tolerance));
}

/// Whether two coedges on edges that lie on each other run opposite ways, as those of two
/// faces with the same side out do.
bool RunOpposite(const MDLCoEdge* a, const MDLCoEdge* b) {
  if (a->edge->start != a->edge->end) return StartOf(a) != StartOf(b);
  const MOD_COEDGE first(const_cast<MDLCoEdge*>(a)), second(const_cast<MDLCoEdge*>(b));
  double t = 0;
  FRPosition foot;
  FRUnitVector there;
  MOD_EDGE(b->edge).getClosestPointOn(first.mid_pos(), foot, &t);
  second.extract_info(t, foot, there);
  return first.mid_tangent() % there < 0;
}

void MakeOne(MDLEdge* kept, MDLEdge* gone) {
  MDLCoEdge* coedge = gone->coedges.front();
  MoveCoEdge(coedge, kept, !kept->coedges.front()->along);
  kept->tolerance = std::max({kept->tolerance, gone->tolerance});
  Kill(gone);
  PairCoEdges(kept);
}

void JoinPairs(const MDLBody* body) {
  for (MDLEdge* edge : OpenEdges(body)) {
    if (!edge->live || !IsOpen(edge) || !edge->start) continue;
    const std::vector<MDLEdge*> candidates = edge->start->edges;
    for (MDLEdge* other : candidates) {
      if (other == edge || !IsOpen(other) || !LieOnEachOther(edge, other)) continue;
      if (!RunOpposite(edge->coedges.front(), other->coedges.front())) continue;
      MakeOne(edge, other);
      break;
    }
  }
}

}  // namespace

bool JoinOpenEdges(MDLBody* body) {
  EditScope scope(body);
  for (MDLEdge* edge : OpenEdges(body))
    if (!edge->start) GiveVertex(edge);
  MergeVertices(body);
  DropSplinters(body);
  if (!DivideAlike(body)) return false;
  JoinPairs(body);
  scope.Keep();
  return OpenEdges(body).empty();
}

int MIL_MODELER::StitchBodies(const MODENT_LIST& sheets, MOD_BODY& out, int solid) {
  out = MOD_BODY();
  return Guarded([&] {
    MOD_BODY joined(NewBody());
    for (int i = 0; i < sheets.num_ents(); ++i)
      if (const MDLBody* sheet = Live(MOD_BODY(sheets[i]))) CopyShape(sheet, joined.data());
    const bool closed = joined.num_faces() > 0 && JoinOpenEdges(joined.data());
    if (joined.num_faces() == 0 || (solid && !closed)) {
      joined.delete_body();
      return 0;
    }
    out = joined;
    return 1;
  });
}

// ---- a patch on a solid

namespace {

/// The body's edges that the border of the patch runs along; empty when it leaves them.
std::unordered_set<const MDLEdge*> EdgesUnder(const MDLBody* patch, const MDLBody* body) {
  std::unordered_set<const MDLEdge*> under;
  for (const MDLEdge* border : OpenEdges(patch)) {
    const MOD_EDGE side(const_cast<MDLEdge*>(border));
    bool found = false;
    for (MDLEdge* edge : InOrder(body->edges)) {
      FRPosition foot;
      const bool covers = MOD_EDGE(edge).getClosestPointOn(side.mid_pos(), foot) && POSEQ(foot, side.mid_pos(), kGap);
      const bool covered =
          side.getClosestPointOn(MOD_EDGE(edge).mid_pos(), foot) && POSEQ(foot, MOD_EDGE(edge).mid_pos(), kGap);
      if (!covers && !covered) continue;
      under.insert(edge);
      found = true;
    }
    if (!found) return {};
  }
  return under;
}

/// The faces that can be reached from `seed` without crossing the border.
std::vector<MDLFace*> PartWithin(MDLFace* seed, const std::unordered_set<const MDLEdge*>& border,
                                 std::unordered_set<MDLFace*>& seen) {
  std::vector<MDLFace*> part{seed};
  seen.insert(seed);
  for (std::size_t i = 0; i < part.size(); ++i)
    for (const MDLLoop* loop = part[i]->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) {
        if (border.count(coedge->edge) || !coedge->partner[0]) continue;
        MDLFace* next = coedge->partner[0]->loop->face;
        if (seen.insert(next).second) part.push_back(next);
      }
  return part;
}

bool MeetsOneOf(const std::unordered_set<const MDLEdge*>& edges, const MDLFace* face) {
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (const MDLCoEdge* coedge : Ring(loop->start))
      if (edges.count(coedge->edge)) return true;
  return false;
}

double Diagonal(const std::vector<MDLFace*>& part) {
  FRBox box;
  for (MDLFace* face : part) box = box | MOD_FACE(face).get_box();
  return (box.high() - box.low()).len();
}

/// Takes the faces out, with the edges and vertices that nothing else uses.
void RemovePart(MDLBody* body, const std::vector<MDLFace*>& part) {
  for (MDLFace* face : part) Kill(face);
  std::vector<MDLEdge*> unused;
  for (MDLEdge* edge : InOrder(body->edges))
    if (edge->coedges.empty()) unused.push_back(edge);
  for (MDLEdge* edge : unused) Kill(edge);
  std::vector<MDLVertex*> loose;
  for (MDLVertex* vertex : InOrder(body->vertices))
    if (vertex->edges.empty()) loose.push_back(vertex);
  for (MDLVertex* vertex : loose) Kill(vertex);
}

}  // namespace

int MIL_MODELER::SewSheet(MOD_BODY& body, const MOD_BODY& sheet) {
  MDLBody *target = Live(body), *patch = Live(sheet);
  if (!target || !patch || target == patch) return 0;
  return Guarded([&] {
    const auto border = EdgesUnder(patch, target);
    if (border.empty()) return 0;
    std::vector<std::vector<MDLFace*>> parts;
    std::unordered_set<MDLFace*> seen;
    for (MDLFace* face : InOrder(target->faces))
      if (!seen.count(face) && MeetsOneOf(border, face)) parts.push_back(PartWithin(face, border, seen));
    if (parts.size() != 2) return 0;

    const bool wasRight = IsRightWayOut(body);
    EditScope scope(target);
    RemovePart(target, Diagonal(parts[0]) <= Diagonal(parts[1]) ? parts[0] : parts[1]);
    const MDLFace* const last = target->faces.last;
    CopyShape(patch, target);
    if (!JoinOpenEdges(target)) return 0;
    std::vector<MDLFace*> sewn;
    for (MDLFace* face = last->order.after; face; face = face->order.after) sewn.push_back(face);
    if (!std::all_of(sewn.begin(), sewn.end(), IsSound) || !BRepCheck_Analyzer(ShapeOf(sewn, {}).shape).IsValid())
      return 0;
    if (wasRight && !IsRightWayOut(body)) return 0;  // the patch runs through the part, or leaves a void outside
    return scope.Keep();
  });
}
