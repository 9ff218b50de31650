#include "afr/chains/face_walker.h"

#include <algorithm>

#include "afr/adjacency.h"
#include "afr/model/walk.h"

// There are three walks, which differ in what they take for a change along a wall's border and where they go on:
// - several walls in a row: a change is where the kind of edge changes, and leads over to the next wall;
// - one curved wall that is open on a side: a change is where the border of the faces around bends in or out, and the
//   walk ends where it began;
// - one wall between two rims, such as a bore: no changes, first the rim at the base, then the other.

namespace {

bool IsPlain(const AFR_FACE* face) {
  return face->identity() == 1;
}

/// Several walls one after the other.
class ChainWalker : public FACE_WALKER {
 public:
  using FACE_WALKER::FACE_WALKER;

 protected:
  bool IsWorthWhile() const override {
    return Accepts(m_first->get_neighbour()) || (m_last->get_neighbour() && Accepts(m_last->get_neighbour())) ||
           m_first->next() != m_last;
  }
  bool Accepts(const AFR_FACE* wall) const override {
    return wall->get_dfs3_cv() > 1 || (IsSimple(wall) && wall->get_dts4() >= 4);
  }
  bool Step(AFR_COEDGE*& coedge, bool& isChange) const override {
    AFR_COEDGE* const former = coedge;
    coedge = coedge->next();
    isChange = former->get_edge_type() != coedge->get_edge_type();
    return true;
  }
  bool OnChange(const AFR_COEDGE* coedge) override {
    if (!m_hasStarted) {
      if (!coedge->get_partner()) return false;
      m_hasStarted = true;
      m_entry = coedge->get_partner()->next();
    }
    if (m_mode == Mode::end || m_mode == Mode::open) {
      m_mode = Mode::pending;
    } else if (!m_isAccepted) {
      m_mode = Mode::open;
    } else if (m_mode == Mode::base) {
      m_mode = Mode::pending;
    } else {
      CrossOver();
    }
    return true;
  }
  bool GoOn(bool hasChanged) override {
    if (!hasChanged) return false;
    if (!m_isAccepted) CrossOver();
    m_isAccepted = m_hasStarted = false;
    return true;
  }
  bool IsWall(const AFR_FACE* wall) const override {
    return wall->get_dts3() == 0 && (IsSimple(wall) || wall->get_face_type() == AFR_FACE_SIMPLE || Accepts(wall));
  }

 private:
  void CrossOver() {
    m_isFar = !m_isFar;
    m_mode = m_isFar ? Mode::end : Mode::base;
  }
  bool m_hasStarted = false;
};

/// One curved wall that is open on a side.
class SingleWalker : public FACE_WALKER {
 public:
  using FACE_WALKER::FACE_WALKER;

 protected:
  bool Accepts(const AFR_FACE*) const override { return true; }
  bool Step(AFR_COEDGE*& coedge, bool& isChange) const override {
    AFR_COEDGE* const former = coedge;
    coedge = coedge->next();
    AFR_COEDGE *partner = coedge->get_partner(), *formerPartner = former->get_partner();
    if (!partner || !formerPartner || former->get_edge_type() != coedge->get_edge_type()) return false;
    isChange = partner->is_concave() != formerPartner->is_concave();
    return true;
  }
  bool OnChange(const AFR_COEDGE*) override {
    if (m_mode == Mode::open) {
      m_mode = m_isFar ? Mode::base : Mode::end;
    } else {
      m_isFar = m_mode == Mode::end;
      m_mode = Mode::open;
    }
    return true;
  }
  bool GoOn(bool hasChanged) override { return hasChanged; }
  bool AreWallsComplete() const override {
    return side.size() <= 1 &&
           (side.empty() || (!IsPlane(side[0]) && side[0]->get_mil_face_type() != mil_surf_type::none));
  }
};

/// One wall between two rims.
class TwoRimWalker : public FACE_WALKER {
 public:
  using FACE_WALKER::FACE_WALKER;

 protected:
  bool Accepts(const AFR_FACE* wall) const override { return HasTwoRims(wall); }
  bool Step(AFR_COEDGE*& coedge, bool&) const override {
    AFR_COEDGE* const former = coedge;
    coedge = coedge->next();
    return former->get_edge_type() == coedge->get_edge_type();
  }
  bool OnChange(const AFR_COEDGE*) override { return true; }
  bool GoOn(bool) override {
    if (m_isFar) {
      m_entry = m_start;
      return true;
    }
    const AFR_LOOP *rim = m_entry->get_afrloop(), *first = m_entry->get_owner()->loop();
    const AFR_LOOP* other = first == rim ? rim->next() : first;
    m_entry = other ? other->first_coedge() : nullptr;
    m_isFar = true;
    m_mode = Mode::end;
    return m_entry != nullptr;
  }
  bool IsWall(const AFR_FACE* wall) const override {
    if (wall->get_dts3() != 0) return false;
    if (wall->get_dts6() == 0) return true;
    for (const AFR_LOOP* loop = wall->loop(); loop; loop = loop->next())
      for (const AFR_COEDGE* coedge : Ring(loop))
        if (coedge->get_part_coedge().edge().geometry().type() == mil_curve_type::line) return false;
    return true;
  }
};

}  // namespace

std::unique_ptr<FACE_WALKER> FACE_WALKER::Make(AFR_COEDGE* first, AFR_COEDGE* last) {
  const AFR_FACE* wall = first->get_neighbour();
  if (!wall) return nullptr;
  if (HasTwoRims(wall)) return std::make_unique<TwoRimWalker>(first, last);
  if (first == last) return std::make_unique<SingleWalker>(first, last);
  return std::make_unique<ChainWalker>(first, last);
}

bool FACE_WALKER::Run() {
  if (!IsPlain(m_first->get_owner()) || !IsWorthWhile()) return false;
  m_start = m_entry = m_first->get_partner();
  std::unordered_set<const AFR_COEDGE*> visited;
  while (m_entry && visited.insert(m_entry).second) {
    if (!WalkWall()) return false;
    if (m_entry == m_start) return AreWallsComplete() && Resolve();
  }
  return false;
}

bool FACE_WALKER::WalkWall() {
  AFR_FACE* const wall = m_entry->get_owner();
  if (!side.has(wall)) {
    side.push(wall);
    m_isAccepted = Accepts(wall);
    if (!m_isAccepted) m_mode = Mode::open;
  }
  bool hasChanged = false;
  AFR_COEDGE* const from = m_entry;
  AFR_COEDGE* coedge = from;
  do {
    bool isChange = false;
    AFR_FACE* beyond = coedge->get_neighbour();
    if (!beyond || !Place(beyond) || !Step(coedge, isChange)) return false;
    if (isChange && !OnChange(coedge)) return false;
    hasChanged |= isChange;
  } while (coedge != from);
  return GoOn(hasChanged);
}

bool FACE_WALKER::Place(AFR_FACE* face) {
  switch (m_mode) {
    case Mode::base:
      if (end.has(face) || !IsPlain(face)) return false;
      base.add(face);
      return true;
    case Mode::end:
      if (base.has(face) || !IsPlain(face)) return false;
      end.add(face);
      return true;
    case Mode::open:
      openSide.add(face);
      return true;
    default:
      m_pending.add(face);
      return true;
  }
}

/// What the walk left open: a pending face that meets a base behind a convex stretch of its border
/// is a wall, and the faces behind that stretch are ends.
bool FACE_WALKER::ResolvePending(const AFR_FACE* face) {
  FaceList beyond;
  for (AFR_COEDGE* coedge : Ring(face->loop())) {
    if (coedge->get_edge_type() != AFR_EDGE_CONVEX || !coedge->get_neighbour()) continue;
    beyond.add(coedge->get_neighbour());
  }
  const bool decides = std::any_of(beyond.begin(), beyond.end(), [this](const AFR_FACE* reached) {
    for (const AFR_FACE* one : base)
      if (is_adjacent_face(reached, one)) return true;
    return false;
  });
  if (!decides) return true;
  side.add(m_pending);
  for (AFR_FACE* reached : beyond) {
    if (!IsPlain(reached)) return false;
    end.add(reached);
  }
  return true;
}

bool FACE_WALKER::Resolve() {
  for (const AFR_FACE* face : base)
    if (end.has(face)) return false;
  openSide.take_if([this](const AFR_FACE* face) { return base.has(face) || end.has(face); });
  m_pending.take_if([this](const AFR_FACE* face) { return side.has(face); });
  for (const AFR_FACE* face : m_pending)
    if (!ResolvePending(face)) return false;
  return std::all_of(side.begin(), side.end(), [this](const AFR_FACE* wall) { return IsWall(wall); });
}
