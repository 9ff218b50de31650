#pragma once

#include <deque>
#include <list>
#include <memory>

#include "fr/export.h"
#include "fr/foundation/list.h"

// Graphs of nodes and edges, as the matching of feature templates needs them. Ids count from 0
// in the order of creation and are never given twice. Elements are listed in the order of their
// creation, which decides what a search finds first; a restored element goes to the end.

namespace GTL {
inline namespace fr {

struct node_data;
struct edge_data;
class node;
class graph;

/// Names an edge of a graph, or none. Valid as long as the graph.
class FR_API edge {
 public:
  edge() = default;
  /// -1 for a null edge.
  int id() const;
  node source() const;
  node target() const;

 private:
  friend class node;
  friend class graph;
  explicit edge(edge_data* data) : m_data(data) {}

  edge_data* m_data = nullptr;
};

/// Names a node of a graph, or none.
class FR_API node {
 public:
  using inout_edges_iterator = std::list<edge>::const_iterator;

  node() = default;
  int id() const;
  /// Of visible edges; a loop counts once.
  int degree() const;
  /// Edges that end here. An undirected edge ends at both nodes.
  int indeg() const;
  /// The other end of an edge; the node itself for a loop.
  node opposite(const edge& e) const;
  inout_edges_iterator inout_edges_begin() const;
  inout_edges_iterator inout_edges_end() const;

 private:
  friend class edge;
  friend class graph;
  explicit node(node_data* data) : m_data(data) {}

  node_data* m_data = nullptr;
};

inline bool operator==(const node& a, const node& b) {
  return a.id() == b.id();
}
inline bool operator!=(const node& a, const node& b) {
  return a.id() != b.id();
}
inline bool operator<(const node& a, const node& b) {
  return a.id() < b.id();
}
inline bool operator==(const edge& a, const edge& b) {
  return a.id() == b.id();
}
inline bool operator!=(const edge& a, const edge& b) {
  return a.id() != b.id();
}
inline bool operator<(const edge& a, const edge& b) {
  return a.id() < b.id();
}

/// Hidden elements are in no list and no count, but keep their id. A visible edge never has a
/// hidden end. Operations on null handles, or on elements that are already so, do nothing.
class FR_API graph {
 public:
  using node_iterator = std::list<node>::const_iterator;
  using edge_iterator = std::list<edge>::const_iterator;

  graph();
  virtual ~graph();
  graph(const graph&) = delete;
  graph& operator=(const graph&) = delete;

  void make_undirected() { m_directed = false; }
  node new_node();
  /// Null when an end is hidden or belongs to another graph.
  edge new_edge(const node& source, const node& target);
  /// Adds the nodes and edges of a GML file, in their order there, and is directed as the file says.
  /// A damaged file is refused with 0 and changes nothing; `bad_line` then tells the first line that
  /// makes no sense, counted from 1, or 0 when the file can't be read at all.
  int load(const char* path, int* badLine = nullptr);
  /// For good; the handle still answers its id.
  void del_edge(const edge& e);

  /// The edges that went with the node, in the order in which they stood there.
  FRStlList<edge> hide_node(const node& n);
  /// The node alone, without its edges.
  void restore_node(const node& n);
  void hide_edge(const edge& e);
  void restore_edge(const edge& e);

  int number_of_nodes() const { return static_cast<int>(m_nodes.size()); }
  /// One more than the largest id ever given.
  int number_of_ids(const node&) const;
  int number_of_ids(const edge&) const;

  node_iterator nodes_begin() const { return m_nodes.begin(); }
  node_iterator nodes_end() const { return m_nodes.end(); }
  edge_iterator edges_begin() const { return m_edges.begin(); }
  edge_iterator edges_end() const { return m_edges.end(); }
  const std::list<node>& nodes() const { return m_nodes; }
  const std::list<edge>& edges() const { return m_edges; }

 private:
  friend class node;
  struct elements;

  bool Owns(const node& n) const;
  bool Owns(const edge& e) const;
  void Show(edge_data& data);

  bool m_directed = true;
  std::unique_ptr<elements> m_elements;
  std::list<node> m_nodes;
  std::list<edge> m_edges;
};

/// The edges that join two nodes, whatever their direction.
FR_API edge first_edge_between(const node& a, const node& b);
FR_API void edges_between(const node& a, const node& b, FRStlList<edge>& out);

/// Values by id, which grow as they are written.
template <class Key, class T>
class id_map {
 public:
  id_map() : m_slots(1) {}
  id_map(int n, const T& value) { fill(n, value); }
  void fill(int n, const T& value) { m_slots.assign(static_cast<std::size_t>(n), value); }

  /// A null key writes to a slot that nobody reads.
  T& operator[](const Key& key) {
    if (key.id() < 0) return m_nowhere = T();
    const std::size_t i = static_cast<std::size_t>(key.id());
    if (i >= m_slots.size()) m_slots.resize(i + 1);
    return m_slots[i];
  }
  T get(const Key& key) const {
    const std::size_t i = static_cast<std::size_t>(key.id());
    return key.id() >= 0 && i < m_slots.size() ? m_slots[i] : T();
  }

 private:
  std::deque<T> m_slots;  // growing moves nothing: `map[a] = map[b]` is safe
  T m_nowhere{};
};
template <class T>
using node_map = id_map<node, T>;
template <class T>
using edge_map = id_map<edge, T>;
template <class T>
using arc_map = id_map<edge, T>;
template <class Key>
using graph_map = id_map<Key, Key>;

/// Something that runs on a graph.
class FR_API algorithm {
 public:
  virtual ~algorithm();
  virtual int run(graph& g) = 0;
  virtual int check(graph& g) = 0;
  virtual void reset() = 0;
};

/// Visits what can be reached from a start, nearest first.
class FR_API bfs : public algorithm {
 public:
  void start_node(const node& start) { m_start = start; }
  /// Levels are always kept.
  void calc_level(bool) {}

  int run(graph& g) override;
  int check(graph&) override { return 1; }
  void reset() override;

  std::list<node>::const_iterator begin() const { return m_visited.begin(); }
  std::list<node>::const_iterator end() const { return m_visited.end(); }
  /// Edges between the start and the node; -1 when it was not reached.
  int level(const node& n) const { return m_steps.get(n) - 1; }

 private:
  node m_start;
  std::list<node> m_visited;
  node_map<int> m_steps;  // level + 1, so that 0 means not reached
};

}  // namespace fr
}  // namespace GTL
