#include "afr/chains/coedge_chains.h"

#include <algorithm>
#include <cmath>

#include "afr/adjacency.h"
#include "afr/model/walk.h"

namespace {

using Step = AFR_COEDGE* (AFR_COEDGE::*)() const;
constexpr Step kForward = &AFR_COEDGE::nonfillet_next;
constexpr Step kBackward = &AFR_COEDGE::nonfillet_previous;

/// The kind of the edge between the face beyond this coedge and the one that follows it.
ANGLE_TYPE neighbour_corner_type(const AFR_COEDGE* coedge, Step step) {
  const AFR_COEDGE* partner = coedge ? coedge->get_nonfillet_partner() : nullptr;
  AFR_COEDGE* corner = partner ? (partner->*(step == kForward ? kBackward : kForward))() : nullptr;
  return corner ? corner->get_fillet_edge_type() : AFR_ANGLE_UNKNOWN;
}

/// Goes on to the corner where the faces beyond turn the other way, but not past the limit.
AFR_COEDGE* FindCorner(AFR_COEDGE* from, const AFR_COEDGE* limit, ANGLE_TYPE wanted, Step step) {
  AFR_COEDGE* coedge = from;
  do {
    if (neighbour_corner_type(coedge, step) == wanted) return coedge;
    coedge = (coedge->*step)();
  } while (coedge && coedge != limit && coedge != from);
  return coedge;
}

class ChainWalk {
 public:
  ChainWalk(AFR_COEDGE* first, AFR_COEDGE* last, const ChainSearch& search)
      : m_first(first),
        m_last(last),
        m_kind(first->get_fillet_edge_type()),
        m_turn(m_kind == AFR_EDGE_CONVEX ? AFR_EDGE_NOT_CONVEX : AFR_EDGE_CONVEX),
        m_isClosed(last == first->nonfillet_previous()),
        m_search(search) {}

  Candidate Run() {
    if (m_first == m_last) return Try(m_first, m_last);
    AFR_COEDGE* stop = nullptr;  // of a closed stretch: where the first corner was found
    AFR_COEDGE* coedge = m_first;
    for (int left = m_first->get_afrloop()->num_coedges(); left > 0; --left) {
      AFR_COEDGE* next = coedge->nonfillet_next();
      if (coedge->nonlin_concavity())
        if (Candidate found = Try(coedge, coedge)) return found;
      if (neighbour_corner_type(coedge, kForward) == m_turn) {
        AFR_COEDGE* const from = StartOfTurn(coedge);
        AFR_COEDGE* const to = FindCorner(coedge, m_isClosed ? (stop ? stop : m_first) : m_last, m_kind, kForward);
        if (Candidate found = TryWithFormer({from, to})) return found;
        if (m_isClosed && !stop) stop = from->nonfillet_previous();
        next = to;
      }
      if (coedge == m_last || coedge == stop) break;
      coedge = next;
    }
    if (!m_isClosed || neighbour_corner_type(m_first, kBackward) != m_turn) return nullptr;
    return TryWithFormer({m_last, m_first});
  }

 private:
  struct Corner {
    AFR_COEDGE* from = nullptr;
    AFR_COEDGE* to = nullptr;
  };

  Candidate Try(AFR_COEDGE* from, AFR_COEDGE* to) { return m_search({from, to, m_turn}); }

  AFR_COEDGE* StartOfTurn(AFR_COEDGE* coedge) const {
    const bool mayStartBefore = m_isClosed == (coedge == m_first);
    return mayStartBefore && neighbour_corner_type(coedge, kBackward) == m_turn
               ? FindCorner(coedge, m_first, m_kind, kBackward)
               : coedge;
  }

  /// Two corners next to each other may be the two sides of one slot that stands out.
  Candidate TryWithFormer(const Corner& corner) {
    if (Candidate found = Try(corner.from, corner.to)) return found;
    const Corner former = m_former;
    m_former = corner;
    if (!former.from || !afr_controls::m_bThruSlotProtrusionFeatureTypePreference) return nullptr;
    const auto isNext = [](const AFR_COEDGE* a, const AFR_COEDGE* b) { return a->nonfillet_next() == b; };
    if (!isNext(corner.from, corner.to) || !isNext(former.from, former.to)) return nullptr;
    if (isNext(former.to, corner.from)) return Try(former.from, corner.to);
    if (isNext(corner.to, former.from)) return Try(corner.from, former.to);
    return nullptr;
  }

  AFR_COEDGE* const m_first;
  AFR_COEDGE* const m_last;
  const ANGLE_TYPE m_kind;
  const ANGLE_TYPE m_turn;
  const bool m_isClosed;
  const ChainSearch& m_search;
  Corner m_former;
};

/// The stretches of a loop whose edges are of one kind, as ranges in the ring from its start.
std::vector<std::pair<std::size_t, std::size_t>> StretchesOfOneKind(const std::vector<AFR_COEDGE*>& ring) {
  std::vector<std::pair<std::size_t, std::size_t>> stretches;
  for (std::size_t i = 0; i < ring.size(); ++i) {
    if (i == 0 || ring[i]->get_fillet_edge_type() != ring[i - 1]->get_fillet_edge_type()) stretches.emplace_back(i, i);
    stretches.back().second = i;
  }
  return stretches;
}

/// The ring so turned that its first stretch begins with it.
std::vector<AFR_COEDGE*> RingFromStretch(const AFR_LOOP* loop) {
  std::vector<AFR_COEDGE*> ring = RingThroughFillets(loop);
  if (ring.empty()) return ring;
  std::size_t same = 0;
  while (same < ring.size() && ring[ring.size() - 1 - same]->get_fillet_edge_type() == ring[0]->get_fillet_edge_type())
    ++same;
  if (same < ring.size()) std::rotate(ring.rbegin(), ring.rbegin() + same, ring.rend());
  return ring;
}

}  // namespace

Candidate walk_loop_chains(const AFR_FACE* face, const ChainSearch& search) {
  for (const AFR_LOOP* loop = face ? face->loop() : nullptr; loop && loop->is_external(); loop = loop->next()) {
    const std::vector<AFR_COEDGE*> ring = RingFromStretch(loop);
    for (const auto& [first, last] : StretchesOfOneKind(ring)) {
      const auto begin = ring.begin() + first, end = ring.begin() + last + 1;
      if (std::none_of(begin, end, [](AFR_COEDGE* coedge) { return coedge->is_concave(); })) continue;
      if (Candidate found = ChainWalk(ring[first], ring[last], search).Run()) return found;
    }
  }
  return nullptr;
}

WallPair pick_two_list_faces(const FaceList& openSides, const FaceList& walls) {
  if (walls.size() == 1) return {walls[0], walls[0]};
  WallPair pair;
  for (AFR_FACE* wall : walls) {
    if (!get_coedge_towards_list(openSides, wall)) continue;
    if (pair.first) return {pair.first, wall};
    pair.first = wall;
  }
  return pair;
}

bool faces_near_perpendicular(const AFR_FACE* a, const AFR_FACE* b, const AFR_FACE* wallA, const AFR_FACE* wallB) {
  if (is_nonfillet_adjacent_face(a, b)) return false;
  const AFR_COEDGE* first = get_adjacency_coedge(a, wallA);
  const AFR_COEDGE* second = get_adjacency_coedge(b, wallB);
  const double kCosOf80 = std::cos(80 * FR_PI / 180);
  return first && second &&
         std::abs(first->get_part_coedge().mid_norm() % second->get_part_coedge().mid_norm()) <= kCosOf80;
}

bool AreSlotsAllowed() {
  return !afr_controls::m_bFeatureTypePreference ||
         (afr_controls::m_bSlotFeatureTypePreference && afr_controls::m_bSlotFeatureType);
}

bool AreCornerSlotsAllowed() {
  return !afr_controls::m_bFeatureTypePreference ||
         (afr_controls::m_bSlotFeatureTypePreference && afr_controls::m_bCornerSlotFeatureType);
}
