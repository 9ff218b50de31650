#include "modeler/healing/cells/least_cut.h"

#include <algorithm>

// Dinic's method: as much as possible flows from "true" to "false" on shortest ways, until
// the full arcs part the two.

namespace {
constexpr double kNothing = 1e-12;
}

void LeastCut::Add(int from, int to, double room) {
  m_arcs[from].push_back({to, static_cast<int>(m_arcs[to].size()), room});
  m_arcs[to].push_back({from, static_cast<int>(m_arcs[from].size()) - 1, 0});
}

void LeastCut::Want(int thing, bool label, double cost) {
  label ? Add(True(), thing, cost) : Add(thing, False(), cost);
}

void LeastCut::Part(int first, int second, double cost) {
  Add(first, second, cost);
}

bool LeastCut::FindLevels() {
  std::fill(m_level.begin(), m_level.end(), -1);
  std::vector<int> open{True()};
  m_level[True()] = 0;
  for (std::size_t i = 0; i < open.size(); ++i)
    for (const Arc& arc : m_arcs[open[i]])
      if (arc.room > kNothing && m_level[arc.to] < 0) {
        m_level[arc.to] = m_level[open[i]] + 1;
        open.push_back(arc.to);
      }
  return m_level[False()] >= 0;
}

double LeastCut::Push(int from, double flow) {
  if (from == False()) return flow;
  for (std::size_t& i = m_next[from]; i < m_arcs[from].size(); ++i) {
    Arc& arc = m_arcs[from][i];
    if (arc.room <= kNothing || m_level[arc.to] != m_level[from] + 1) continue;
    const double pushed = Push(arc.to, std::min(flow, arc.room));
    if (pushed <= 0) continue;
    arc.room -= pushed;
    m_arcs[arc.to][arc.back].room += pushed;
    return pushed;
  }
  return 0;
}

bool LeastCut::Solve(std::vector<bool>& labels) {
  double total = 0;
  while (FindLevels()) {
    std::fill(m_next.begin(), m_next.end(), 0);
    for (double flow; (flow = Push(True(), kNever)) > 0; total += flow)
      if (total + flow >= kNever / 2) return false;
  }
  labels.resize(m_arcs.size() - 2);
  for (std::size_t i = 0; i < labels.size(); ++i) labels[i] = m_level[i] >= 0;
  return true;
}
