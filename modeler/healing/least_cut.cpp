#include "modeler/healing/least_cut.h"

#include <algorithm>

// Dinic's method: as much as possible flows from "true" to "false" on shortest ways, until
// the full arcs part the two.

namespace {
constexpr double kNothing = 1e-12;
}

void LeastCut::Add(int from, int to, double room) {
  arcs_[from].push_back({to, static_cast<int>(arcs_[to].size()), room});
  arcs_[to].push_back({from, static_cast<int>(arcs_[from].size()) - 1, 0});
}

void LeastCut::Want(int thing, bool label, double cost) {
  label ? Add(True(), thing, cost) : Add(thing, False(), cost);
}

void LeastCut::Part(int first, int second, double cost) {
  Add(first, second, cost);
}

bool LeastCut::FindLevels() {
  std::fill(level_.begin(), level_.end(), -1);
  std::vector<int> open{True()};
  level_[True()] = 0;
  for (std::size_t i = 0; i < open.size(); ++i)
    for (const Arc& arc : arcs_[open[i]])
      if (arc.room > kNothing && level_[arc.to] < 0) {
        level_[arc.to] = level_[open[i]] + 1;
        open.push_back(arc.to);
      }
  return level_[False()] >= 0;
}

double LeastCut::Push(int from, double flow) {
  if (from == False()) return flow;
  for (std::size_t& i = next_[from]; i < arcs_[from].size(); ++i) {
    Arc& arc = arcs_[from][i];
    if (arc.room <= kNothing || level_[arc.to] != level_[from] + 1) continue;
    const double pushed = Push(arc.to, std::min(flow, arc.room));
    if (pushed <= 0) continue;
    arc.room -= pushed;
    arcs_[arc.to][arc.back].room += pushed;
    return pushed;
  }
  return 0;
}

bool LeastCut::Solve(std::vector<bool>& labels) {
  double total = 0;
  while (FindLevels()) {
    std::fill(next_.begin(), next_.end(), 0);
    for (double flow; (flow = Push(True(), kNever)) > 0; total += flow)
      if (total + flow >= kNever / 2) return false;
  }
  labels.resize(arcs_.size() - 2);
  for (std::size_t i = 0; i < labels.size(); ++i) labels[i] = level_[i] >= 0;
  return true;
}
