#include "suppression/connected.h"

#include <algorithm>
#include <unordered_set>

#include "fr/topology/region.h"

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

/// Visits the faces that hang together with one, until `visit` answers false. Goes deep rather
/// than wide, as a way round is short on most parts, while a single face may have thousands of
/// neighbours.
template <class Visit>
void WalkFrom(const MOD_FACE& start, const Visit& visit) {
  std::unordered_set<const MDLFace*> seen{start.data()};
  std::vector<NeighbourWalk> way{NeighbourWalk(start)};
  bool goesOn = visit(start);
  while (goesOn && !way.empty()) {
    const MOD_FACE next = way.back().Next();
    if (next.isNULL()) {
      way.pop_back();
    } else if (seen.insert(next.data()).second) {
      goesOn = visit(next);
      way.emplace_back(next);
    }
  }
}

FRBox BoxOfPiece(const MOD_FACE& face) {
  FRBox box = face.get_box();
  WalkFrom(face, [&](const MOD_FACE& other) {
    box = box | other.get_box();
    return true;
  });
  return box;
}

}  // namespace

bool HangTogether(const std::vector<MOD_FACE>& faces) {
  std::unordered_set<const MDLFace*> missing;
  for (const MOD_FACE& face : faces) missing.insert(face.data());
  if (missing.size() < 2) return true;
  WalkFrom(faces.front(), [&](const MOD_FACE& face) {
    missing.erase(face.data());
    return !missing.empty();
  });
  return missing.empty();
}

FRCutPieces::FRCutPieces(const AFREntList<FRFACE>& feature) {
  if (feature.Count() < 2) return;
  AFRList<FRRegion*> regions;
  CreateRegions(feature, regions);
  std::vector<MOD_FACE> firsts;
  for (int i = 0; i < regions.Count() && regions.Count() > 1; ++i) {
    std::vector<MOD_FACE> beside;
    for (const MOD_FACE face : regions[i]->GetNeighbourFaces()) beside.push_back(face);
    if (beside.empty()) continue;
    firsts.push_back(beside.front());
    m_beside.push_back(std::move(beside));
  }
  DeleteRegions(regions);
  if (HangTogether(firsts)) m_beside.clear();
}

bool FRCutPieces::Overlap() const {
  std::vector<MOD_FACE> pieces;
  for (const std::vector<MOD_FACE>& beside : m_beside) {
    const auto left = std::find_if(beside.begin(), beside.end(), [](const MOD_FACE& face) { return face.is_live(); });
    if (left == beside.end()) continue;
    for (const MOD_FACE& other : pieces)
      if (!HangTogether({*left, other}) && (BoxOfPiece(*left) && BoxOfPiece(other))) return true;
    pieces.push_back(*left);
  }
  return false;
}
