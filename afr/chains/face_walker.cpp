#include "afr/chains/face_walker.h"

#include <algorithm>

#include "afr/adjacency.h"
#include "afr/model/walk.h"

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
    return Accepts(first_->get_neighbour()) || (last_->get_neighbour() && Accepts(last_->get_neighbour())) ||
           first_->next() != last_;
  }
  bool Accepts(const AFR_FACE* wall) const override {
    return wall->get_dfs3_cv() > 1 || (IsSimple(wall) && wall->get_dts4() >= 4);
  }
  bool Step(AFR_COEDGE*& coedge, bool& is_change) const override {
    AFR_COEDGE* const former = coedge;
    coedge = coedge->next();
    is_change = former->get_edge_type() != coedge->get_edge_type();
    return true;
  }
  bool OnChange(const AFR_COEDGE* coedge) override {
    if (!has_started_) {
      if (!coedge->get_partner()) return false;
      has_started_ = true;
      entry_ = coedge->get_partner()->next();
    }
    if (mode_ == Mode::end || mode_ == Mode::open) {
      mode_ = Mode::pending;
    } else if (!is_accepted_) {
      mode_ = Mode::open;
    } else if (mode_ == Mode::base) {
      mode_ = Mode::pending;
    } else {
      CrossOver();
    }
    return true;
  }
  bool GoOn(bool has_changed) override {
    if (!has_changed) return false;
    if (!is_accepted_) CrossOver();
    is_accepted_ = has_started_ = false;
    return true;
  }
  bool IsWall(const AFR_FACE* wall) const override {
    return wall->get_dts3() == 0 && (IsSimple(wall) || wall->get_face_type() == AFR_FACE_SIMPLE || Accepts(wall));
  }

 private:
  void CrossOver() {
    is_far_ = !is_far_;
    mode_ = is_far_ ? Mode::end : Mode::base;
  }
  bool has_started_ = false;
};

/// One curved wall that is open on a side.
class SingleWalker : public FACE_WALKER {
 public:
  using FACE_WALKER::FACE_WALKER;

 protected:
  bool Accepts(const AFR_FACE*) const override { return true; }
  bool Step(AFR_COEDGE*& coedge, bool& is_change) const override {
    AFR_COEDGE* const former = coedge;
    coedge = coedge->next();
    AFR_COEDGE *partner = coedge->get_partner(), *former_partner = former->get_partner();
    if (!partner || !former_partner || former->get_edge_type() != coedge->get_edge_type()) return false;
    is_change = partner->is_concave() != former_partner->is_concave();
    return true;
  }
  bool OnChange(const AFR_COEDGE*) override {
    if (mode_ == Mode::open) {
      mode_ = is_far_ ? Mode::base : Mode::end;
    } else {
      is_far_ = mode_ == Mode::end;
      mode_ = Mode::open;
    }
    return true;
  }
  bool GoOn(bool has_changed) override { return has_changed; }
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
    if (is_far_) {
      entry_ = start_;
      return true;
    }
    const AFR_LOOP *rim = entry_->get_afrloop(), *first = entry_->get_owner()->loop();
    const AFR_LOOP* other = first == rim ? rim->next() : first;
    entry_ = other ? other->first_coedge() : nullptr;
    is_far_ = true;
    mode_ = Mode::end;
    return entry_ != nullptr;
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
  if (!IsPlain(first_->get_owner()) || !IsWorthWhile()) return false;
  start_ = entry_ = first_->get_partner();
  std::unordered_set<const AFR_COEDGE*> visited;
  while (entry_ && visited.insert(entry_).second) {
    if (!WalkWall()) return false;
    if (entry_ == start_) return AreWallsComplete() && Resolve();
  }
  return false;
}

bool FACE_WALKER::WalkWall() {
  AFR_FACE* const wall = entry_->get_owner();
  if (!side.has(wall)) {
    side.push(wall);
    is_accepted_ = Accepts(wall);
    if (!is_accepted_) mode_ = Mode::open;
  }
  bool has_changed = false;
  AFR_COEDGE* const from = entry_;
  AFR_COEDGE* coedge = from;
  do {
    bool is_change = false;
    AFR_FACE* beyond = coedge->get_neighbour();
    if (!beyond || !Place(beyond) || !Step(coedge, is_change)) return false;
    if (is_change && !OnChange(coedge)) return false;
    has_changed |= is_change;
  } while (coedge != from);
  return GoOn(has_changed);
}

bool FACE_WALKER::Place(AFR_FACE* face) {
  switch (mode_) {
    case Mode::base:
      if (end.has(face) || !IsPlain(face)) return false;
      base.add(face);
      return true;
    case Mode::end:
      if (base.has(face) || !IsPlain(face)) return false;
      end.add(face);
      return true;
    case Mode::open:
      open_side.add(face);
      return true;
    default:
      pending_.add(face);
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
  side.add(pending_);
  for (AFR_FACE* reached : beyond) {
    if (!IsPlain(reached)) return false;
    end.add(reached);
  }
  return true;
}

bool FACE_WALKER::Resolve() {
  for (const AFR_FACE* face : base)
    if (end.has(face)) return false;
  open_side.take_if([this](const AFR_FACE* face) { return base.has(face) || end.has(face); });
  pending_.take_if([this](const AFR_FACE* face) { return side.has(face); });
  for (const AFR_FACE* face : pending_)
    if (!ResolvePending(face)) return false;
  return std::all_of(side.begin(), side.end(), [this](const AFR_FACE* wall) { return IsWall(wall); });
}
