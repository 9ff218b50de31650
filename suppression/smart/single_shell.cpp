#include "suppression/smart/single_shell.h"

#include <unordered_set>

#include "fr/topology/region.h"

// Only faces with several borders can have held parts of a body together. Their neighbours
// must still reach each other over common edges. The search goes deep rather than wide, as a
// way round is short on most parts, while a single face may have thousands of neighbours.

namespace {

/// How far the neighbours of a face have been visited.
class NeighbourWalk {
 public:
  explicit NeighbourWalk(const MOD_FACE& face) { Enter(face.loop()); }
  /// The next face across the border; null at the end.
  MOD_FACE Next() {
    while (!m_loop.isNULL()) {
      const MOD_FACE across = m_at.owner_face_partner();
      m_at = m_at.next();
      if (m_at == m_first) Enter(m_loop.next());
      if (!across.isNULL()) return across;
    }
    return {};
  }

 private:
  void Enter(const MOD_LOOP& loop) {
    m_loop = loop;
    m_first = m_at = loop.start();
  }
  MOD_LOOP m_loop;
  MOD_COEDGE m_first, m_at;
};

bool Reaches(const MOD_FACE& from, const MOD_FACE& to) {
  if (from == to) return true;
  std::unordered_set<const MDLFace*> seen{from.data()};
  std::vector<NeighbourWalk> way{NeighbourWalk(from)};
  while (!way.empty()) {
    const MOD_FACE next = way.back().Next();
    if (next == to) return true;
    if (next.isNULL()) {
      way.pop_back();
    } else if (seen.insert(next.data()).second) {
      way.emplace_back(next);
    }
  }
  return false;
}

}  // namespace

FRSingleShellCheck::FRSingleShellCheck(const AFREntList<FRFACE>& faces) {
  AFRList<FRRegion*> regions;
  CreateRegions(faces, regions);
  for (const FRRegion* region : regions) {
    std::vector<MOD_FACE>& around = m_around.emplace_back();
    for (const FRBoundary* border : region->GetOuterLoops()) {
      AFREntList<FRCOEDGE> coedges;
      border->GetBoundaryCoedges(coedges);
      around.push_back(MOD_COEDGE(coedges[0]).owner_face_partner());
    }
  }
  DeleteRegions(regions);
}

int FRSingleShellCheck::Passes() const {
  for (const auto& around : m_around)
    for (std::size_t i = 1; i < around.size(); ++i)
      if (!Reaches(around[0], around[i])) return 0;
  return 1;
}
