#include <algorithm>

#include "modeler/faces/external_loops.h"
#include "modeler/records/walk.h"

// Faces that share an edge or a vertex, and where. Callers ask this of every pair of faces
// in a body, so questions about two faces walk along the one with fewer coedges: a plate
// with a thousand holes is looked at from the hole.

namespace {

MDLFace* FaceAcross(const MDLCoEdge* coedge) {
  const MDLCoEdge* partner = Across(coedge);
  return partner ? partner->loop->face : nullptr;
}

void GatherAcross(const MDLFace* face, const MDLLoop* loop, Gather& gather) {
  for (const MDLCoEdge* coedge : Around(loop)) {
    MDLFace* next = FaceAcross(coedge);
    if (next != face) gather(next);
  }
}

int GatherAcross(const MDLFace* face, Loops::Group group, MODENT_LIST& out) {
  Gather gather(out);
  for (const MDLLoop* loop : Loops(face, group)) GatherAcross(face, loop, gather);
  return gather.Count();
}

/// The coedges of a face one by one, in stored order.
class Boundary {
 public:
  explicit Boundary(const MDLFace* face) : m_loop(face->loops), m_at(m_loop ? m_loop->start : nullptr) {}
  bool IsOver() const { return !m_at; }
  void Advance() {
    m_at = m_at->next;
    if (m_at != m_loop->start) return;
    m_loop = m_loop->next;
    m_at = m_loop ? m_loop->start : nullptr;
  }

 private:
  const MDLLoop* m_loop;
  const MDLCoEdge* m_at;
};

/// Counts along both at once, so that it takes no longer than the shorter one.
bool HasFewerCoedges(const MDLFace* face, const MDLFace* other) {
  Boundary own(face), others(other);
  while (!own.IsOver() && !others.IsOver()) own.Advance(), others.Advance();
  return !others.IsOver();
}

/// Calls `visit` for the coedges of `face` whose edge also borders `other`, in no particular
/// order, until it answers true.
template <class Visit>
void ForShared(const MDLFace* face, const MDLFace* other, const Visit& visit) {
  const bool fromOther = HasFewerCoedges(other, face);
  for (const MDLLoop* loop = (fromOther ? other : face)->loops; loop; loop = loop->next)
    for (MDLCoEdge* coedge : Around(loop)) {
      MDLCoEdge* partner = Across(coedge);
      if (!partner || partner->loop->face != (fromOther ? face : other)) continue;
      if (visit(fromOther ? partner : coedge)) return;
    }
}

bool ShareEdge(const MDLFace* face, const MDLFace* other) {
  bool found = false;
  ForShared(face, other, [&](MDLCoEdge*) { return found = true; });
  return found;
}

/// This face's coedges whose edge also borders `other`, one for each edge, in the order of
/// the walk. With `within`, only those on that loop.
std::vector<MDLCoEdge*> Shared(const MDLFace* face, const MDLFace* other, const MDLLoop* within = nullptr) {
  std::vector<MDLCoEdge*> shared;
  if (!face || !other) return shared;
  ForShared(face, other, [&](MDLCoEdge* coedge) {
    if (!within || coedge->loop == within) shared.push_back(coedge);
    return false;
  });
  if (shared.size() < 2) return shared;

  std::vector<MDLLoop*> loops;
  for (const MDLCoEdge* coedge : shared) loops.push_back(coedge->loop);
  ExternalLoops(face);
  const auto order = [](const MDLLoop* loop) { return std::pair(loop->side != MDLLoop::Side::external, loop->place); };
  std::sort(loops.begin(), loops.end(), [&](const MDLLoop* a, const MDLLoop* b) { return order(a) < order(b); });
  loops.erase(std::unique(loops.begin(), loops.end()), loops.end());

  std::vector<MDLCoEdge*> ordered;
  FirstMeeting isFirst;
  for (const MDLLoop* loop : loops)
    for (MDLCoEdge* coedge : Around(loop)) {
      const bool isShared = FaceAcross(coedge) == other;
      if (isShared && isFirst(coedge->edge)) ordered.push_back(coedge);
    }
  return ordered;
}

void GatherAt(const MDLVertex* vertex, const MDLFace* except, Gather& gather) {
  if (!vertex) return;
  for (const MDLEdge* edge : vertex->edges)
    for (const MDLCoEdge* coedge : edge->coedges)
      if (coedge->loop->face != except) gather(coedge->loop->face);
}

int GatherTouching(const MDLFace* face, MODENT_LIST& out) {
  Gather gather(out);
  for (const MDLLoop* loop : Loops(face))
    for (const MDLCoEdge* coedge : Around(loop)) {
      MDLFace* across = FaceAcross(coedge);
      if (across != face) gather(across);
      GatherAt(coedge->edge->start, face, gather);
      GatherAt(coedge->edge->end, face, gather);
    }
  return gather.Count();
}

bool ShareVertex(const MDLFace* face, const MDLFace* other) {
  if (HasFewerCoedges(other, face)) std::swap(face, other);
  MODENT_LIST touching;
  GatherTouching(face, touching);
  return touching.find(MOD_FACE(const_cast<MDLFace*>(other)));
}

bool BendsConvexly(mil_ed_convexity convexity) {
  return convexity == mil_ed_convexity::convex || convexity == mil_ed_convexity::smoothConvex ||
         convexity == mil_ed_convexity::knife;
}

}  // namespace

int MOD_FACE::get_adjacent_faces(MODENT_LIST& all, MODENT_LIST* acrossExternal, MODENT_LIST* acrossInner) const {
  const MDLFace* face = Live(*this);
  if (!face) return 0;
  if (acrossExternal) GatherAcross(face, Loops::external, *acrossExternal);
  if (acrossInner) GatherAcross(face, Loops::inner, *acrossInner);
  return GatherAcross(face, Loops::all, all);
}

int MOD_FACE::get_adjacent_faces(const MOD_LOOP& loop, MODENT_LIST& faces, int) const {
  const MDLFace* face = Live(*this);
  const MDLLoop* along = Live(loop);
  if (!face || !along || along->face != face) return 0;
  Gather gather(faces);
  GatherAcross(face, along, gather);
  return gather.Count();
}

int MOD_FACE::get_edge_and_vertex_adjacent_faces(MODENT_LIST& faces) const {
  const MDLFace* face = Live(*this);
  return face ? GatherTouching(face, faces) : 0;
}

MOD_COEDGE MOD_FACE::find_common_coedge(const MOD_FACE& other, MOD_LOOP* loop) const {
  const std::vector<MDLCoEdge*> shared = Shared(Live(*this), Live(other), loop ? loop->data() : nullptr);
  if (shared.empty()) return {};
  if (loop) *loop = MOD_LOOP(shared.front()->loop);
  return MOD_COEDGE(shared.front());
}

MODENT_LIST MOD_FACE::find_common_coedge_list(const MOD_FACE& other) const {
  MODENT_LIST list;
  for (MDLCoEdge* coedge : Shared(Live(*this), Live(other))) list.push(MOD_COEDGE(coedge));
  return list;
}

int MOD_FACE::IsAdjacent(const MOD_FACE& other, int& convex) const {
  const MOD_COEDGE shared = find_common_coedge(other);
  if (shared.isNULL() || other == *this) return 0;
  convex = BendsConvexly(shared.edge_mid_convexity());
  return 1;
}

int MOD_FACE::IsAdjoining(const MOD_FACE& other) const {
  const MDLFace *face = Live(*this), *next = Live(other);
  return face && next && face != next && ShareEdge(face, next);
}

int MOD_FACE::AreConnected(const MOD_FACE& other, int vertexContact) const {
  const MDLFace *face = Live(*this), *next = Live(other);
  if (!face || !next || face == next) return 0;
  return vertexContact ? ShareVertex(face, next) : ShareEdge(face, next);
}
