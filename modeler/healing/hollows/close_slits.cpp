#include "modeler/healing/hollows/close_slits.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "modeler/edits/edge_range.h"
#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"
#include "modeler/healing/changes/join_over.h"
#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/edges/drop_loops.h"
#include "modeler/transfer/transfer.h"

// A clamp's bore has a slit in its side. The arcs around the bore run from one wall of the slit the long way to the
// other. The short way is where the slit ends when the bore is filled. So the slit's end has the same borders as the
// bore had, with these arcs turned over.

namespace {

constexpr double kSmooth = 0.99;  // cosine between the faces

bool Contains(const std::vector<MDLEdge*>& edges, const MDLEdge* edge) {
  return std::find(edges.begin(), edges.end(), edge) != edges.end();
}

template <class Accept>
std::vector<MDLEdge*> EdgesOf(const FaceGroup& faces, const Accept& accept) {
  std::vector<MDLEdge*> edges;
  for (const MDLFace* face : faces)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start))
        if (!Contains(edges, coedge->edge) && accept(coedge)) edges.push_back(coedge->edge);
  return edges;
}

/// Between two pieces of one wall, as some files have every bore in halves.
std::vector<MDLEdge*> EdgesInside(const FaceGroup& bore) {
  const FaceSet set(bore.begin(), bore.end());
  return EdgesOf(bore, [&](const MDLCoEdge* coedge) {
    MDLFace* const across = coedge->partner[0] ? coedge->partner[0]->loop->face : nullptr;
    return set.count(across) && MOD_FACE(coedge->loop->face).geometry_is_same(MOD_FACE(across));
  });
}

/// More than half the way, as the slit is narrower than the bore.
bool RunsRound(const MDLEdge* edge) {
  const double period = edge->curve && edge->start != edge->end ? Period(edge->curve->geom) : 0;
  return period > 0 && std::fabs(edge->t1 - edge->t0) > period / 2;
}

bool PutOn(MDLEdge* edge, const CurveState& curve, bool along) {
  AttachCurve(edge, curve, along);
  const auto range = RangeOn(*edge->curve, along, edge, false);
  if (range) SetRange(edge, *range);
  return range.has_value();
}

/// Leaves the arc the short way, and puts a whole edge beside it.
bool TurnOver(MDLEdge* arc) {
  const CurveState curve = NaturalCurve(arc->curve->geom);
  const bool along = arc->t1 > arc->t0;
  MDLEdge* const whole = NewEdge(arc->body);
  const std::vector<MDLCoEdge*> sides = arc->coedges;
  for (const MDLCoEdge* side : sides) {
    MDLCoEdge* const round = NewCoEdge(whole, NewLoop(side->loop->face), side->along);
    LinkNext(round, round);
    round->loop->start = round;
  }
  PairCoEdges(whole);
  return PutOn(whole, curve, along) && PutOn(arc, curve, !along);
}

bool HasOneOf(const std::vector<MDLEdge*>& edges, const MDLLoop* loop) {
  for (const MDLCoEdge* coedge : Ring(loop->start))
    if (Contains(edges, coedge->edge)) return true;
  return false;
}

/// Hands over the borders that were turned.
MDLFace* EndOfSlit(const MDLFace* wall, const std::vector<MDLEdge*>& arcs) {
  std::vector<MDLLoop*> turned;
  for (MDLLoop* loop = wall->loops; loop; loop = loop->next)
    if (HasOneOf(arcs, loop)) turned.push_back(loop);
  if (turned.empty()) return nullptr;
  MDLFace* const end = NewFace(wall->body);
  AttachSurface(end, *wall->surface, !wall->along);
  for (MDLLoop* loop : turned) MoveLoop(loop, end);
  return end;
}

bool IsSmooth(MDLCoEdge* coedge) {
  return std::fabs(MOD_FACE(coedge->loop->face).normal(MOD_COEDGE(coedge).mid_pos()) %
                   MOD_FACE(coedge->partner[0]->loop->face).normal(MOD_COEDGE(coedge).mid_pos())) > kSmooth;
}

/// Each wall of a slit looks across the bore somewhere, not only out of it as the turns of a thread do.
bool LookAcross(const FaceGroup& bore, const std::vector<MDLFace*>& ends, const std::vector<MDLEdge*>& arcs) {
  std::unordered_map<const MDLFace*, bool> looks;
  for (const MDLFace* end : ends)
    for (const MDLLoop* loop = end->loops; loop; loop = loop->next)
      for (MDLCoEdge* coedge : Ring(loop->start)) {
        MDLCoEdge* const across = coedge->partner[0];
        if (!across) return false;
        if (Contains(arcs, coedge->edge)) continue;
        bool& looksAcross = looks[across->loop->face];
        looksAcross = looksAcross || IsSmooth(coedge) || SeesOneOf(bore, across);
      }
  return std::all_of(looks.begin(), looks.end(), [](const auto& wall) { return wall.second; });
}

}  // namespace

std::vector<MDLFace*> CloseSlitsInto(FaceGroup bore) {
  const std::vector<MDLEdge*> inside = EdgesInside(bore);
  if (!std::all_of(inside.begin(), inside.end(), [](MDLEdge* edge) { return JoinOver(edge); })) return {};
  bore.erase(std::remove_if(bore.begin(), bore.end(), [](const MDLFace* face) { return !face->live; }), bore.end());
  const std::vector<MDLEdge*> arcs = EdgesOf(bore, [](const MDLCoEdge* coedge) { return RunsRound(coedge->edge); });
  if (!std::all_of(arcs.begin(), arcs.end(), TurnOver)) return {};
  std::vector<MDLFace*> ends;
  for (const MDLFace* face : bore)
    if (MDLFace* const end = EndOfSlit(face, arcs)) ends.push_back(end);
  return LookAcross(bore, ends, arcs) ? ends : std::vector<MDLFace*>();
}
