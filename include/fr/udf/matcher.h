#pragma once

#include <utility>

#include "fr/udf/graph.h"

namespace GTL {
inline namespace fr {

/// A matching problem: a pattern (graph 1) to be found in a target (graph 2), the part of the
/// mapping that is known, and what of the target is taken.
class FR_API bimatch {
 public:
  bimatch() = default;
  /// Listed nodes and arcs without an image are still to be mapped, in list order. The marks name
  /// pattern elements that may share an image.
  bimatch(graph* graph1, graph* graph2, const FRStlList<node>& nodes, const graph_map<node>& nodeImages,
          const FRStlList<edge>& arcs, const graph_map<edge>& arcImages, const FRStlList<node>& usedNodes,
          const FRStlList<edge>& usedArcs, const node_map<int>& nodeMatchMarks, const arc_map<int>& arcMatchMarks);

  graph* graph1() const { return m_graph1; }
  graph* graph2() const { return m_graph2; }
  graph_map<node>& GetNodeMapping() { return m_nodeImages; }
  graph_map<edge>& GetArcMapping() { return m_arcImages; }

  // An image counts while its element is marked.
  node image(const node& n) const { return m_nodeImages.get(n); }
  edge image(const edge& e) const { return m_arcImages.get(e); }
  void set_image(const node& n, const node& image) { m_nodeImages[n] = image; }
  void set_image(const edge& e, const edge& image) { m_arcImages[e] = image; }
  void mark(const node& n) { m_nodeMarks[n] = 1; }
  void mark(const edge& e) { m_arcMarks[e] = 1; }
  void unmark(const node& n) { m_nodeMarks[n] = 0; }
  void unmark(const edge& e) { m_arcMarks[e] = 0; }
  int marked(const node& n) const { return m_nodeMarks.get(n); }
  int marked(const edge& e) const { return m_arcMarks.get(e); }
  int match_marked_node(const node& n) { return m_nodeMatchMarks[n]; }
  int match_marked_arc(const edge& e) { return m_arcMatchMarks[e]; }

  FRStlListConstIterator<node> g1_nodes_begin() const { return m_nodes.begin(); }
  FRStlListConstIterator<node> g1_nodes_end() const { return m_nodes.end(); }
  FRStlListConstIterator<edge> g1_arcs_begin() const { return m_arcs.begin(); }
  FRStlListConstIterator<edge> g1_arcs_end() const { return m_arcs.end(); }
  FRStlList<node>& g2_nodes() { return m_usedNodes; }
  FRStlList<edge>& g2_arcs() { return m_usedArcs; }
  FRStlList<node> g2_node_list() const { return m_usedNodes; }
  FRStlList<edge> g2_arc_list() const { return m_usedArcs; }

  /// On: the next search goes on after the solution given by set_rematching.
  int rematch() const { return m_rematch; }
  void set_rematch(int on) { m_rematch = on; }
  /// On: candidates are tried in the order of their ids, which a search that goes on needs.
  int rematch_mode() const { return m_rematchMode; }
  void set_rematch_mode(int on) { m_rematchMode = on; }
  node rematch_node(const node& n) const { return m_rematching.get(n); }
  void set_rematching(const graph_map<node>& images) { m_rematching = images; }

 private:
  graph* m_graph1 = nullptr;
  graph* m_graph2 = nullptr;
  graph_map<node> m_nodeImages;
  graph_map<edge> m_arcImages;
  node_map<int> m_nodeMarks;
  arc_map<int> m_arcMarks;
  FRStlList<node> m_nodes;
  FRStlList<edge> m_arcs;
  FRStlList<node> m_usedNodes;
  FRStlList<edge> m_usedArcs;
  node_map<int> m_nodeMatchMarks;
  arc_map<int> m_arcMatchMarks;
  int m_rematchMode = 1;
  int m_rematch = 0;
  graph_map<node> m_rematching;
};

/// Completes the mapping of a bimatch by a search that takes back what leads nowhere. Each node is
/// looked for next to the images of its neighbours, so one node must have an image at the start.
/// A subclass says which elements fit each other.
class FR_API matcher : public algorithm {
 public:
  explicit matcher(bimatch* match = nullptr) : m_match(match) {}
  void set_match(bimatch* match) { m_match = match; }

  /// 1 when every listed node has an image.
  int run(graph& g) override;
  int check(graph&) override { return 1; }
  void reset() override { m_match = nullptr; }

  virtual int arc_compatible(const edge& arc1, const edge& arc2, bimatch* match) = 0;
  virtual int node_compatible(const node& node1, const node& node2, bimatch* match) = 0;

  // What happens, for subclasses that follow it.
  virtual void init_handler(graph&) {}
  virtual void end_handler(int) {}
  virtual void pre_node_match_handler(const node&, const FRStlList<node>&) {}
  /// Non-zero passes over the candidate.
  virtual int node_marked_handler(const node&, const node&) { return 0; }
  virtual void node_match_handler(const node&, const node&) {}
  virtual void node_unmatch_handler(const node&) {}

 private:
  using position = FRStlListConstIterator<node>;
  using arc_pairs = std::list<std::pair<edge, edge>>;

  int map(position p);
  int is_hopeless(const node& u);
  int has_room_for(const node& u);
  int has_room_around(const node& u);
  int would_fit(const node& u, const node& w);
  int match(position p);
  void replay_previous_solution(position last);
  FRStlList<node> get_prospective_images(const node& u);
  void keep_later_images(const node& u, FRStlList<node>& candidates);
  FRStlList<node> nodes_neighbor_intersections(const FRStlList<node>& images);
  bool verify_neigborhood(const node& u, const node& w, arc_pairs& arcs);
  edge arc_image(const edge& arc, const node& w, const node& neighbourImage, const arc_pairs& chosen);
  void mark_node(const node& u, const node& w);
  void mark_arcs(const arc_pairs& arcs);
  void unmark_node(const node& u);
  void unmark_arcs(const arc_pairs& arcs);

  bimatch* m_match;
  std::list<arc_pairs> m_replayed;  // what each node of the previous solution took
  int m_failures = 0;               // since there was room last
  int m_allFailures = 0;
};

/// Takes the nodes of a directed graph away in an order in which each comes after those that
/// point to it. The graph is whole again afterwards, but for edges hidden to break a cycle.
class FR_API dag : public algorithm {
 public:
  /// 1 when all nodes could be ordered. Appends to the order of earlier runs.
  int run(graph& g) override;
  int check(graph&) override { return 1; }
  void reset() override { m_removed.clear(); }

  virtual void init_handler(graph&) {}
  virtual void end_handler(graph&) {}
  virtual void reached_node_handler() {}
  /// Called when every node left has an edge that ends at it: hides those of the node with fewest.
  virtual void cycle_handler(graph& g);

  FRStlListConstIterator<node> begin() const { return m_removed.begin(); }
  FRStlListConstIterator<node> end() const { return m_removed.end(); }

 private:
  void find_leaves(const graph& g);
  void mark_leaves(graph& g);
  void restore_hidden_nodes(graph& g);

  FRStlList<node> m_removed;
  FRStlList<node> m_leaves;
  FRStlList<node> m_hiddenNodes;
  FRStlList<edge> m_hiddenEdges;
};

}  // namespace fr
}  // namespace GTL
