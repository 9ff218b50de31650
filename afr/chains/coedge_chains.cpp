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

/// Finds the turns along a stretch of a loop: from one to the next corner where the walls beyond it turn.
class ChainWalk {
 public:
  ChainWalk(AFR_COEDGE* first, AFR_COEDGE* last)
      : m_first(first),
        m_last(last),
        m_kind(first->get_fillet_edge_type()),
        m_turn(m_kind == AFR_EDGE_CONVEX ? AFR_EDGE_NOT_CONVEX : AFR_EDGE_CONVEX),
        m_isClosed(last == first->nonfillet_previous()) {}

  std::vector<CoedgeChain> Run() {
    if (m_first == m_last) {
      Add(m_first, m_last);
      return std::move(m_found);
    }
    AFR_COEDGE* stop = nullptr;  // of a closed stretch: where the first corner was found
    AFR_COEDGE* coedge = m_first;
    for (int left = m_first->get_afrloop()->num_coedges(); left > 0; --left) {
      AFR_COEDGE* next = coedge->nonfillet_next();
      if (coedge->nonlin_concavity()) Add(coedge, coedge);
      if (neighbour_corner_type(coedge, kForward) == m_turn) {
        AFR_COEDGE* const from = StartOfTurn(coedge);
        AFR_COEDGE* const to = FindCorner(coedge, m_isClosed ? (stop ? stop : m_first) : m_last, m_kind, kForward);
        AddWithFormer({from, to});
        if (m_isClosed && !stop) stop = from->nonfillet_previous();
        next = to;
      }
      if (coedge == m_last || coedge == stop) break;
      coedge = next;
    }
    if (m_isClosed && neighbour_corner_type(m_first, kBackward) == m_turn) AddWithFormer({m_last, m_first});
    return std::move(m_found);
  }

 private:
  struct Corner {
    AFR_COEDGE* from = nullptr;
    AFR_COEDGE* to = nullptr;
  };

  void Add(AFR_COEDGE* from, AFR_COEDGE* to) { m_found.push_back({from, to, m_turn}); }

  AFR_COEDGE* StartOfTurn(AFR_COEDGE* coedge) const {
    const bool mayStartBefore = m_isClosed == (coedge == m_first);
    return mayStartBefore && neighbour_corner_type(coedge, kBackward) == m_turn
               ? FindCorner(coedge, m_first, m_kind, kBackward)
               : coedge;
  }

  /// Two corners next to each other may be the two sides of one slot that stands out.
  void AddWithFormer(const Corner& corner) {
    Add(corner.from, corner.to);
    const Corner former = m_former;
    m_former = corner;
    if (!former.from || !afr_controls::m_bThruSlotProtrusionFeatureTypePreference) return;
    const auto isNext = [](const AFR_COEDGE* a, const AFR_COEDGE* b) { return a->nonfillet_next() == b; };
    if (!isNext(corner.from, corner.to) || !isNext(former.from, former.to)) return;
    if (isNext(former.to, corner.from))
      Add(former.from, corner.to);
    else if (isNext(corner.to, former.from))
      Add(corner.from, former.to);
  }

  AFR_COEDGE* const m_first;
  AFR_COEDGE* const m_last;
  const ANGLE_TYPE m_kind;
  const ANGLE_TYPE m_turn;
  const bool m_isClosed;
  std::vector<CoedgeChain> m_found;
  Corner m_former;
};

/// Through fillets. What lies round them is not counted.
double LengthOf(const CoedgeChain& chain) {
  double length = 0;
  for (const AFR_COEDGE* coedge = chain.first;; coedge = coedge->nonfillet_next()) {
    length += coedge->get_part_coedge().length();
    if (coedge == chain.last || coedge->nonfillet_next() == chain.first) return length;
  }
}

/// Small features lie within large ones, so they have to come off first. A loop's start would be no order: it lies
/// elsewhere in the same part mirrored.
void PutShortestFirst(std::vector<CoedgeChain>& chains) {
  constexpr double kSameLength = 1e-4;
  if (chains.size() < 2) return;
  std::vector<std::pair<double, CoedgeChain>> byLength;
  for (const CoedgeChain& chain : chains) byLength.emplace_back(std::round(LengthOf(chain) / kSameLength), chain);
  std::stable_sort(byLength.begin(), byLength.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  std::transform(byLength.begin(), byLength.end(), chains.begin(), [](const auto& entry) { return entry.second; });
}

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

std::vector<CoedgeChain> walk_loop_chains(const AFR_FACE* face) {
  std::vector<CoedgeChain> all;
  for (const AFR_LOOP* loop = face ? face->loop() : nullptr; loop && loop->is_external(); loop = loop->next()) {
    const std::vector<AFR_COEDGE*> ring = RingFromStretch(loop);
    std::vector<CoedgeChain> chains;
    for (const auto& [first, last] : StretchesOfOneKind(ring)) {
      const auto begin = ring.begin() + first, end = ring.begin() + last + 1;
      if (std::none_of(begin, end, [](AFR_COEDGE* coedge) { return coedge->is_concave(); })) continue;
      const std::vector<CoedgeChain> more = ChainWalk(ring[first], ring[last]).Run();
      chains.insert(chains.end(), more.begin(), more.end());
    }
    PutShortestFirst(chains);
    all.insert(all.end(), chains.begin(), chains.end());
  }
  return all;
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
