#include "modeler/edits/consistency.h"

#include <algorithm>

#include "fr/modeler/body.h"
#include "modeler/edits/journal.h"

namespace {

template <class T>
bool Contains(const std::vector<T*>& list, const T* item) {
  return std::find(list.begin(), list.end(), item) != list.end();
}

bool Check(const MDLVertex* vertex) {
  return !vertex->edges.empty() && std::all_of(vertex->edges.begin(), vertex->edges.end(), [&](const MDLEdge* edge) {
    return edge->live && (edge->start == vertex || edge->end == vertex);
  });
}

bool Check(const MDLEdge* edge) {
  if (!edge->start != !edge->end) return false;
  for (const MDLVertex* end : {edge->start, edge->end})
    if (end && (!end->live || !Contains(end->edges, edge))) return false;
  // The first runs along the edge if any does.
  const auto isAlong = [](const MDLCoEdge* side) { return side->along; };
  const auto firstAlong = std::find_if(edge->coedges.begin(), edge->coedges.end(), isAlong);
  if (firstAlong != edge->coedges.begin() && firstAlong != edge->coedges.end()) return false;
  // Two faces that run the same way along their edge are on no solid.
  if (edge->coedges.size() == 2 && edge->coedges[0]->partner[0] != edge->coedges[1]) return false;
  return std::all_of(edge->coedges.begin(), edge->coedges.end(),
                     [&](const MDLCoEdge* side) { return side->live && side->edge == edge; });
}

bool Check(const MDLCoEdge* coedge) {
  const MDLEdge* edge = coedge->edge;
  if (!edge->live || !coedge->loop->live || !Contains(edge->coedges, coedge)) return false;
  if (!coedge->next->live || coedge->next->previous != coedge || coedge->next->loop != coedge->loop) return false;
  if (EndOf(coedge) != StartOf(coedge->next)) return false;
  for (int side : {0, 1}) {
    const MDLCoEdge* partner = coedge->partner[side];
    if (partner && (partner->partner[side] != coedge || partner->edge != edge)) return false;
  }
  return true;
}

bool Check(const MDLLoop* loop) {
  const MDLFace* face = loop->face;
  if (!face->live || !loop->start || !loop->start->live || loop->start->loop != loop) return false;
  return (!loop->previous || loop->previous->place < loop->place) &&
         (loop->previous ? loop->previous->next : face->loops) == loop &&
         (loop->next ? loop->next->previous : face->lastLoop) == loop;
}

}  // namespace

bool IsConsistent(const MDLEntity* record) {
  if (!record->live) return true;
  switch (record->kind) {
    case Kind::vertex:
      return Check(static_cast<const MDLVertex*>(record));
    case Kind::edge:
      return Check(static_cast<const MDLEdge*>(record));
    case Kind::coedge:
      return Check(static_cast<const MDLCoEdge*>(record));
    case Kind::loop:
      return Check(static_cast<const MDLLoop*>(record));
    default:
      return true;
  }
}

bool IsConsistent(const MDLBody* body) {
  for (const MDLVertex* vertex : InOrder(body->vertices))
    if (!Check(vertex)) return false;
  int openEdges = 0;
  for (const MDLEdge* edge : InOrder(body->edges)) {
    if (!Check(edge)) return false;
    openEdges += edge->coedges.size() == 1;
  }
  if (openEdges != body->openEdges) return false;
  for (const MDLFace* face : InOrder(body->faces)) {
    int loops = 0;
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next, ++loops) {
      if (!Check(loop)) return false;
      for (const MDLCoEdge* coedge : Ring(loop->start))
        if (!Check(coedge)) return false;
    }
    if (loops != face->loopCount) return false;
  }
  return true;
}

// What the lists announce is not needed: the journal knows what really changed.
int MOD_BODY::Stamp(MODENT_LIST* lists) {
  const MDLBody* body = Live(*this);
  if (!body) return 0;
  if (lists) return 1;
  if (!body->journal->IsRecording()) return IsConsistent(body);
  bool consistent = true;
  body->journal->ForEachChanged([&](const MDLEntity* record) { consistent = consistent && IsConsistent(record); });
  return consistent;
}
