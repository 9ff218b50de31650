#include "modeler/drop_loops.h"

#include <Geom_SphericalSurface.hxx>
#include <algorithm>

#include "modeler/edit.h"
#include "modeler/loop_trace.h"

namespace {

bool Borders(const MDLLoop* loop, const FaceSet& set) {
  for (const MDLCoEdge* coedge : Ring(loop->start))
    if (!coedge->partner[0] || !set.count(coedge->partner[0]->loop->face)) return false;
  return true;
}

}  // namespace

// Clockwise as its face sees it. A ball closes over any loop, whatever side is larger.
bool IsHole(const MDLLoop* loop) {
  const MDLFace* face = loop->face;
  if (!face->surface) return false;
  if (face->surface->geom->IsKind(STANDARD_TYPE(Geom_SphericalSurface))) return true;
  const LoopTrace trace = Trace(loop);
  return !trace.turns[0] && !trace.turns[1] && (trace.area < 0) == face->along;
}

std::vector<MDLLoop*> BorderLoops(const std::vector<MDLFace*>& faces, const FaceSet& set) {
  std::vector<MDLLoop*> border;
  std::unordered_set<const MDLLoop*> seen;
  for (const MDLFace* face : faces)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) {
        MDLLoop* across = coedge->partner[0] ? coedge->partner[0]->loop : nullptr;
        if (across && !set.count(across->face) && seen.insert(across).second) border.push_back(across);
      }
  return border;
}

void RemoveFaces(const std::vector<MDLFace*>& faces) {
  std::vector<MDLEdge*> edges;
  for (MDLFace* face : faces) {
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) edges.push_back(coedge->edge);
    Kill(face);
  }
  for (MDLEdge* edge : edges) {
    if (!edge->live || !edge->coedges.empty()) continue;
    MDLVertex* const ends[] = {edge->start, edge->end};
    Kill(edge);
    for (MDLVertex* vertex : ends)
      if (vertex && vertex->live && vertex->edges.empty()) Kill(vertex);
  }
}

bool DropLoops(const std::vector<MDLFace*>& faces, const FaceSet& set) {
  const std::vector<MDLLoop*> border = BorderLoops(faces, set);
  const auto closesWithout = [&](const MDLLoop* loop) { return Borders(loop, set) && IsHole(loop); };
  if (!std::all_of(border.begin(), border.end(), closesWithout)) return false;
  for (MDLLoop* loop : border) Kill(loop);
  RemoveFaces(faces);
  return true;
}
