#include <unordered_map>
#include <vector>

#include "foundation/delete_all.h"
#include "fr/topology/edge_util.h"

// Chains grow by the first edge, in the order given, that meets one of their two ends. The
// edges wait at their vertices, so that growing takes constant time however many there are.

namespace {

class WaitingEdges {
 public:
  explicit WaitingEdges(const AFREntList<FREDGE>& edges) {
    AFREntList<FREDGE> once;
    once.AddUniqueList(edges);
    m_edges.assign(once.begin(), once.end());
    m_waits.assign(m_edges.size(), true);
    for (std::size_t i = 0; i < m_edges.size(); ++i) {
      for (const MDLVertex* vertex : Ends(m_edges[i])) m_atVertex[vertex].edges.push_back(i);
    }
  }

  std::size_t Count() const { return m_edges.size(); }
  const MOD_EDGE& operator[](std::size_t i) const { return m_edges[i]; }
  int IsWaiting(std::size_t i) const { return m_waits[i]; }
  void Take(std::size_t i) { m_waits[i] = false; }

  /// The first waiting edge that shares a vertex with this one; Count() when there is none.
  std::size_t FirstAt(const MOD_EDGE& edge) {
    std::size_t first = Count();
    for (const MDLVertex* vertex : Ends(edge)) first = std::min(first, FirstAt(m_atVertex[vertex]));
    return first;
  }

 private:
  struct Queue {
    std::vector<std::size_t> edges;
    std::size_t next = 0;
  };

  /// A closed edge may have no vertex.
  static std::vector<const MDLVertex*> Ends(const MOD_EDGE& edge) {
    std::vector<const MDLVertex*> ends;
    for (const MOD_VERTEX& vertex : {edge.start_vertex(), edge.end_vertex()}) {
      if (!vertex.isNULL()) ends.push_back(vertex.data());
    }
    return ends;
  }

  std::size_t FirstAt(Queue& queue) {
    while (queue.next < queue.edges.size() && !m_waits[queue.edges[queue.next]]) ++queue.next;
    return queue.next < queue.edges.size() ? queue.edges[queue.next] : Count();
  }

  std::vector<MOD_EDGE> m_edges;
  std::vector<bool> m_waits;
  std::unordered_map<const MDLVertex*, Queue> m_atVertex;
};

AFREntList<FREDGE> GrowChain(std::size_t seed, WaitingEdges& waiting) {
  AFREntList<FREDGE> chain;
  MOD_EDGE front = waiting[seed], back = front;
  for (std::size_t next = seed; next < waiting.Count();) {
    waiting.Take(next);
    chain.Append(waiting[next]);
    const std::size_t atFront = waiting.FirstAt(front), atBack = waiting.FirstAt(back);
    next = std::min(atFront, atBack);
    if (next < waiting.Count()) (atFront == next ? front : back) = waiting[next];
  }
  return chain;
}

}  // namespace

int FREdgeUtil::CreateEdgeRegions(const AFREntList<FREDGE>& edges, AFRList<FREdgeRegion*>& regions) {
  WaitingEdges waiting(edges);
  for (std::size_t i = 0; i < waiting.Count(); ++i) {
    if (waiting.IsWaiting(i)) regions.Append(new FREdgeRegion(GrowChain(i, waiting)));
  }
  return 1;
}

void FREdgeUtil::DeleteEdgeRegions(AFRList<FREdgeRegion*>& regions) {
  DeleteAll(regions);
}
