#include "modeler/healing/changes/border_change.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

#include "modeler/geometry/geometry.h"

// Regions are added and taken away by their borders alone: stretches that run opposite ways along each other cancel
// out, and what is left closes round the difference.

namespace {

constexpr double kSame = 2e-5;   // as near as the curves of grown faces lie
constexpr double kJoint = 1e-5;  // between the ends of two sides: nearly always they are one vertex

bool IsPoint(const ProfileSide& side) {
  const FRPosition start = side.Start();
  return start.distance(side.End()) < kSame && start.distance(side.At((side.t0 + side.t1) / 2)) < kSame;
}

/// Where the side starts and ends on a curve along which it lies.
bool Locate(const ProfileSide& side, const MOD_CURVE& on, double tolerance, double& start, double& end) {
  constexpr int kPieces = 4;  // no more than a quarter turn each
  const double period = Period(on.data()->geom);
  double last = 0;
  for (int i = 0; i <= kPieces; ++i) {
    const FRPosition p = side.At(side.t0 + (side.t1 - side.t0) * i / kPieces);
    double t = 0;
    FRPosition foot;
    if (!on.GetParam(p, t) || !on.eval_position(t, foot) || foot.distance(p) > tolerance) return false;
    if (i == 0) start = t;
    if (i > 0 && period) t += period * std::round((last - t) / period);
    last = t;
  }
  end = last;
  return true;
}

/// What is left of `a` after `b` has run back along it, which may be further than `a` came: the way from where `a`
/// starts to where `b` ends, and from where `b` starts to where `a` ends. False when they share no stretch.
bool RunsBack(BorderSide a, const BorderSide& b, Border& rest) {
  const double tolerance = kSame + a.tolerance + b.tolerance;
  double from = 0, to = 0;
  if (!Locate(b, FreeCurve(a.curve), tolerance, from, to) || (to - from) * (a.t1 - a.t0) >= 0) return false;
  const double period = Period(a.curve.geom);
  if (period && a.IsClosed()) {
    a.t1 = to + (a.t1 > a.t0 ? period : -period);
    a.t0 = to;
    a.start = a.end = b.end;
  } else if (period) {
    const double turns = period * std::round(((a.t0 + a.t1) - (from + to)) / 2 / period);
    from += turns, to += turns;
  }
  const auto [lowA, highA] = std::minmax(a.t0, a.t1);
  const auto [lowB, highB] = std::minmax(from, to);
  const ProfileSide shared{a.curve, std::max(lowA, lowB), std::min(highA, highB)};
  if (shared.t0 >= shared.t1 || IsPoint(shared)) return false;
  const BorderSide pieces[] = {{{a.curve, a.t0, to}, a.start, b.end, tolerance},
                               {{a.curve, from, a.t1}, b.start, a.end, tolerance}};
  for (const BorderSide& piece : pieces)
    if (piece.start.distance(piece.end) > kJoint || !IsPoint(piece)) rest.push_back(piece);
  return true;
}

/// Takes away the pairs of equal stretches: nearly all of a border that hardly changed.
void CancelEqual(Border& sides, Border& others) {
  std::multimap<std::tuple<const void*, double, double>, std::size_t> known;
  for (std::size_t i = 0; i < sides.size(); ++i)
    known.insert({{sides[i].curve.geom.get(), sides[i].t0, sides[i].t1}, i});
  std::vector<bool> isGone(sides.size());
  const auto cancels = [&](const BorderSide& other) {
    const auto equal = known.find({other.curve.geom.get(), other.t1, other.t0});
    if (equal == known.end()) return false;
    isGone[equal->second] = true;
    known.erase(equal);
    return true;
  };
  others.erase(std::remove_if(others.begin(), others.end(), cancels), others.end());
  Border left;
  for (std::size_t i = 0; i < sides.size(); ++i)
    if (!isGone[i]) left.push_back(sides[i]);
  sides = std::move(left);
}

/// What two of the regions share lies inside both together.
void CancelWithin(Border& sides) {
  for (std::size_t i = 0; i < sides.size();) {
    const BorderSide& side = sides[i];
    const auto back = std::find_if(sides.begin() + i + 1, sides.end(), [&](const BorderSide& other) {
      return other.curve.geom == side.curve.geom && other.t0 == side.t1 && other.t1 == side.t0;
    });
    if (back == sides.end()) {
      ++i;
      continue;
    }
    sides.erase(back);
    sides.erase(sides.begin() + i);
  }
}

void CancelAlong(Border& sides, Border others) {
  while (!others.empty()) {
    const BorderSide other = others.back();
    others.pop_back();
    Border rest;
    const auto runsBack = [&](const BorderSide& side) {
      return other.IsClosed() ? RunsBack(other, side, rest)
                              : RunsBack(side, other, rest) || RunsBack(other, side, rest);
    };
    const auto along = std::find_if(sides.begin(), sides.end(), runsBack);
    if (along == sides.end()) {
      sides.push_back(other);
      continue;
    }
    sides.erase(along);
    others.insert(others.end(), rest.begin(), rest.end());  // may run back along further sides
  }
}

bool IsLoop(const Border& chain) {
  return chain.back().end.distance(chain.front().start) < kJoint && (chain.size() > 1 || !IsPoint(chain.front()));
}

bool Chain(Border sides, std::vector<Border>& loops) {
  while (!sides.empty()) {
    Border loop{sides.back()};
    sides.pop_back();
    while (!IsLoop(loop)) {
      const FRPosition end = loop.back().end;
      const auto next = std::min_element(sides.begin(), sides.end(), [&](const BorderSide& a, const BorderSide& b) {
        return a.start.distance(end) < b.start.distance(end);
      });
      if (next == sides.end() || next->start.distance(end) > kJoint) return false;
      loop.push_back(*next);
      sides.erase(next);
    }
    loops.push_back(std::move(loop));
  }
  return true;
}

}  // namespace

Border BorderOf(const MDLLoop* loop) {
  Border border;
  for (const MDLCoEdge* coedge : Ring(loop->start)) {
    const MDLEdge* edge = coedge->edge;
    const ProfileSide side = SideOf(edge);
    const BorderSide along{side, edge->start ? edge->start->point : side.Start(),
                           edge->end ? edge->end->point : side.End(), edge->tolerance};
    border.push_back(coedge->along ? along : along.Reversed());
  }
  return border;
}

bool BorderChange(Border before, const Border& now, std::vector<Border>& loops) {
  Border back;
  for (const BorderSide& side : now) back.push_back(side.Reversed());
  CancelEqual(before, back);
  CancelWithin(before);
  CancelAlong(before, std::move(back));
  return Chain(std::move(before), loops);
}
