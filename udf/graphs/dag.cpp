/*
 * Empties a graph by hiding, round after round, the nodes at which no edge ends, and appends them
 * in that order to m_removed. When a round finds none, cycle_handler hides the edges that end at
 * one node, which in a directed graph can then go next. What mark_leaves hid is restored at the
 * end, and run returns 1 if the graph became empty.
 */
#include "fr/udf/matcher.h"

namespace GTL {
inline namespace fr {

int dag::run(graph& g) {
  constexpr int kMaxStalls = 3;
  init_handler(g);
  int isOrdered = 0;
  // Counts stalls in a row. If 100 or more edges end at every node, cycle_handler hides nothing,
  // and three such rounds give 0.
  for (int stalls = 0; stalls < kMaxStalls;) {
    find_leaves(g);
    mark_leaves(g);
    if (g.number_of_nodes() == 0) {
      isOrdered = 1;
      break;
    }
    if (!m_leaves.empty()) {
      stalls = 0;
      continue;
    }
    cycle_handler(g);
    ++stalls;
  }
  restore_hidden_nodes(g);
  end_handler(g);
  return isOrdered;
}

void dag::find_leaves(const graph& g) {
  m_leaves.clear();
  for (const node& n : g.nodes()) {
    if (n.indeg() == 0) m_leaves.push_back(n);
  }
}

void dag::mark_leaves(graph& g) {
  for (const node& leaf : m_leaves) {
    m_hiddenEdges.splice(m_hiddenEdges.end(), g.hide_node(leaf));
    m_hiddenNodes.push_back(leaf);
    m_removed.push_back(leaf);
  }
}

/// Nodes first: an edge only comes back between visible nodes.
void dag::restore_hidden_nodes(graph& g) {
  for (const node& n : m_hiddenNodes) g.restore_node(n);
  for (const edge& e : m_hiddenEdges) g.restore_edge(e);
  m_hiddenNodes.clear();
  m_hiddenEdges.clear();
}

void dag::cycle_handler(graph& g) {
  int fewest = 100;  // a node with more stays as it is
  node broken;
  for (const node& n : g.nodes()) {
    const int ending = n.indeg();
    if (ending >= fewest) continue;
    fewest = ending;
    broken = n;
  }
  // Gathered first, since hide_edge erases from the list that the loop walks.
  FRStlList<edge> ending;
  for (auto e = broken.inout_edges_begin(); e != broken.inout_edges_end(); ++e) {
    if (e->target() == broken) ending.push_back(*e);
  }
  for (const edge& e : ending) g.hide_edge(e);
}

}  // namespace fr
}  // namespace GTL
