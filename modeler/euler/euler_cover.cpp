#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "modeler/euler/euler_rings.h"

// The first step of closing a hole: the faces of a feature go, with all edges between them,
// and new faces span the borders that are left. How many faces decides what can be closed:
// each end of a through hole heals by itself, while the two rims of a groove round a shaft
// need one face, as the shaft goes on through both.

namespace {

/// The faces that go, in groups that hang together over edges.
class Region {
 public:
  explicit Region(const MODENT_LIST& faces) {
    for (int i = 0; i < faces.num_ents(); ++i) {
      MDLFace* face = Live(MOD_FACE(faces[i]));
      if (m_groups.emplace(face, 0).second) m_faces.push_back(face);
    }
    for (MDLFace* face : m_faces)
      if (face && m_groups[face] == 0) Gather(face, ++m_groupCount);
  }

  /// Faces of one living body.
  bool IsWhole() const {
    return !m_faces.empty() && std::all_of(m_faces.begin(), m_faces.end(),
                                           [&](auto* face) { return face && face->body == m_faces[0]->body; });
  }
  const std::vector<MDLFace*>& Faces() const { return m_faces; }
  int GroupCount() const { return m_groupCount; }
  int GroupOf(const MDLCoEdge* coedge) const { return m_groups.at(coedge->loop->face); }

  bool Has(const MDLCoEdge* coedge) const { return coedge && m_groups.count(coedge->loop->face); }
  bool HasOnBothSides(const MDLEdge* edge) const {
    return edge->coedges.size() == 2 && edge->coedges[0]->partner[0] && Has(edge->coedges[0]) && Has(edge->coedges[1]);
  }

  /// The side of a border edge that belongs to the region; null for any other edge.
  MDLCoEdge* InnerSide(const MDLEdge* edge) const {
    if (!edge || !IsManifold(edge) || HasOnBothSides(edge)) return nullptr;
    const auto side = std::find_if(edge->coedges.begin(), edge->coedges.end(), [&](auto* c) { return Has(c); });
    return side == edge->coedges.end() ? nullptr : *side;
  }

  /// The next side along the border, past the inner edges that end in between.
  MDLCoEdge* Next(const MDLCoEdge* side) const {
    MDLCoEdge* next = side->next;
    while (HasOnBothSides(next->edge)) next = next->partner[0]->next;
    return next;
  }

 private:
  void Gather(MDLFace* first, int group) {
    m_groups[first] = group;
    std::vector<MDLFace*> open{first};
    while (!open.empty()) {
      const MDLFace* face = open.back();
      open.pop_back();
      for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
        for (const MDLCoEdge* coedge : Ring(loop->start)) {
          if (!HasOnBothSides(coedge->edge)) continue;
          MDLFace* across = coedge->partner[0]->loop->face;
          if (std::exchange(m_groups[across], group) == 0) open.push_back(across);
        }
    }
  }

  std::vector<MDLFace*> m_faces;
  std::unordered_map<const MDLFace*, int> m_groups;  // counted from 1
  int m_groupCount = 0;
};

/// One closed border, by its sides in the region.
using Border = std::vector<MDLCoEdge*>;

/// The borders that the edge lists name, in their order. Nothing when one of the edges is
/// not on the border, or when a part of it or the whole border of a group is left out.
std::vector<Border> BordersOf(const Region& region, int count, const MODENT_LIST* edges) {
  std::vector<Border> borders;
  std::unordered_set<const MDLCoEdge*> met;
  std::unordered_set<int> groups;
  for (int i = 0; i < count; ++i)
    for (int j = 0; j < edges[i].num_ents(); ++j) {
      MDLCoEdge* first = region.InnerSide(Live(MOD_EDGE(edges[i][j])));
      if (!first) return {};
      if (met.count(first)) continue;
      borders.emplace_back();
      for (MDLCoEdge* side = first; met.insert(side).second; side = region.Next(side)) borders.back().push_back(side);
      groups.insert(region.GroupOf(first));
    }
  std::size_t all = 0;
  for (const MDLFace* face : region.Faces())
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) all += !region.HasOnBothSides(coedge->edge);
  const bool complete = met.size() == all && static_cast<int>(groups.size()) == region.GroupCount();
  return complete ? borders : std::vector<Border>();
}

/// The loops of the faces beyond a border.
std::vector<MDLLoop*> LoopsBeyond(const Border& border) {
  std::vector<MDLLoop*> loops;
  for (const MDLCoEdge* side : border) {
    MDLLoop* loop = side->partner[0] ? side->partner[0]->loop : nullptr;
    if (loop && std::find(loops.begin(), loops.end(), loop) == loops.end()) loops.push_back(loop);
  }
  return loops;
}

/// Two faces whose surface goes on from one to the other through the gap. Where it only
/// meets two holes in itself, each is a matter of its own.
bool ContinueEachOther(MDLLoop* a, MDLLoop* b) {
  return a->face != b->face && MOD_FACE(a->face).geometry_is_same(MOD_FACE(b->face)) &&
         (MOD_LOOP(a).external() || MOD_LOOP(b).external());
}

/// Every face beyond one of the borders goes on beyond the other.
bool NeedOneFace(const Border& a, const Border& b) {
  const std::vector<MDLLoop*> beyondA = LoopsBeyond(a), beyondB = LoopsBeyond(b);
  const auto goesOn = [](const std::vector<MDLLoop*>& from, const std::vector<MDLLoop*>& to) {
    return !from.empty() && std::all_of(from.begin(), from.end(), [&](MDLLoop* loop) {
      return std::any_of(to.begin(), to.end(), [&](MDLLoop* other) { return ContinueEachOther(loop, other); });
    });
  };
  return goesOn(beyondA, beyondB) || goesOn(beyondB, beyondA);
}

/// Borders that one new face is to span.
using Cover = std::vector<const Border*>;

std::vector<Cover> CoversPerGroup(const Region& region, const std::vector<Border>& borders) {
  const bool onlyOneEach = static_cast<int>(borders.size()) == region.GroupCount();
  const bool wholeGroups = !onlyOneEach && region.Faces()[0]->body->openEdges > 0;
  std::vector<Cover> covers;
  for (const Border& border : borders) {
    const auto takes = [&](const Border* other) {
      return region.GroupOf(border[0]) == region.GroupOf((*other)[0]) && (wholeGroups || NeedOneFace(border, *other));
    };
    const auto cover = std::find_if(covers.begin(), covers.end(), [&](const Cover& c) {
      return !onlyOneEach && std::any_of(c.begin(), c.end(), takes);
    });
    if (cover == covers.end())
      covers.push_back({&border});
    else
      cover->push_back(&border);
  }
  return covers;
}

MDLFace* Span(const Cover& cover, MDLBody* body) {
  MDLFace* face = NewFace(body);
  for (const Border* border : cover) {
    MDLLoop* loop = NewLoop(face);
    loop->start = border->front();
    for (std::size_t i = 0; i < border->size(); ++i) {
      MoveCoEdge((*border)[i], loop);
      LinkNext((*border)[i], (*border)[(i + 1) % border->size()]);
    }
  }
  return face;
}

std::vector<MDLEdge*> InnerEdges(const Region& region) {
  std::vector<MDLEdge*> edges;
  for (const MDLFace* face : region.Faces())
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start))
        if (region.HasOnBothSides(coedge->edge) && coedge->edge->coedges[0] == coedge) edges.push_back(coedge->edge);
  return edges;
}

void KillWithoutCoEdges(MDLFace* face) {
  while (face->loops) KillEmpty(face->loops);
  Kill(face);
}

}  // namespace

int MilEulerOperators::CoverBoundaryLoops(const MODENT_LIST& faces, const MODENT_LIST&, int perGroup, int numLoops,
                                          const MODENT_LIST* loopEdges, MODENT_LIST& newFaces) {
  const Region region(faces);
  if (!region.IsWhole() || !loopEdges) return 0;
  const std::vector<Border> borders = BordersOf(region, numLoops, loopEdges);
  if (borders.empty()) return 0;
  std::vector<Cover> covers(1);
  if (perGroup)
    covers = CoversPerGroup(region, borders);
  else
    for (const Border& border : borders) covers[0].push_back(&border);
  MDLBody* body = region.Faces()[0]->body;
  EditScope edit(body);

  const std::vector<MDLEdge*> inner = InnerEdges(region);
  std::vector<MDLFace*> spans;
  for (const Cover& cover : covers) spans.push_back(Span(cover, body));
  for (MDLFace* face : region.Faces()) KillWithoutCoEdges(face);
  for (MDLEdge* edge : inner) KillWithFreeEnds(edge);
  for (MDLFace* face : spans) newFaces.push(MOD_FACE(face));
  return edit.Keep();
}

int MilEulerOperators::TransferLoop(const MOD_LOOP& l, const MOD_FACE& to) {
  MDLLoop* loop = Live(l);
  MDLFace* face = Live(to);
  if (!loop || !face || loop->face == face || loop->body != face->body) return 0;
  if (loop->face->loops == loop && !loop->next) return 0;
  EditScope edit(loop->body);
  MoveLoop(loop, face);
  return edit.Keep();
}
