/*
 * Implements graphs whose node and edge handles point to records that stay in place while the
 * graph lives. What is visible stands in the graph's lists, and a visible edge also in the lists
 * of the nodes it joins. Hiding erases these entries and restoring appends new ones at the end, so
 * the order may change while ids stay. The walks between two nodes and the breadth-first search go
 * through these lists and so meet only visible elements.
 */
#include "fr/udf/graph.h"

namespace GTL {
inline namespace fr {

struct node_data {
  int id;
  const graph* owner;
  bool visible;
  // Valid only while the node is visible: hide_node erases the entry and restore_node stores a new
  // one.
  std::list<node>::iterator place;  // in the graph's list
  std::list<edge> edges;
};

/// Each edge knows where it is listed, so that hiding costs the same however many edges a node has.
struct edge_data {
  int id;
  const graph* owner;
  node_data* source;
  node_data* target;
  bool visible;
  bool deleted;
  // An edge from a node to itself is listed there once, so placeAtTarget is then not set and must
  // not be used.
  std::list<edge>::iterator place, placeAtSource, placeAtTarget;
};

// ---- handles

int edge::id() const {
  return m_data ? m_data->id : -1;
}
node edge::source() const {
  return node(m_data ? m_data->source : nullptr);
}
node edge::target() const {
  return node(m_data ? m_data->target : nullptr);
}

int node::id() const {
  return m_data ? m_data->id : -1;
}
int node::degree() const {
  return m_data ? static_cast<int>(m_data->edges.size()) : 0;
}
// Without directions every edge at the node counts, so the result is the degree. In a directed
// graph an edge from the node to itself counts once.
int node::indeg() const {
  if (!m_data || !m_data->owner->m_directed) return degree();
  int ending = 0;
  for (const edge& e : m_data->edges) ending += e.m_data->target == m_data;
  return ending;
}
// For an edge from the node to itself this is the node again. The edge must touch the node, which
// isn't checked: for any other edge the source comes back.
node node::opposite(const edge& e) const {
  if (!m_data || !e.m_data) return {};
  return node(e.m_data->source == m_data ? e.m_data->target : e.m_data->source);
}

namespace {
// Gives null nodes a begin and an end from the same list, so that loops over their edges compare
// valid iterators and stop at once.
const std::list<edge> kNoEdges;
}
node::inout_edges_iterator node::inout_edges_begin() const {
  return m_data ? m_data->edges.begin() : kNoEdges.begin();
}
node::inout_edges_iterator node::inout_edges_end() const {
  return m_data ? m_data->edges.end() : kNoEdges.end();
}

// ---- graph

/// Every node and edge there ever was, by id. They never move.
struct graph::elements {
  std::deque<node_data> nodes;
  std::deque<edge_data> edges;
};

graph::graph() : m_elements(std::make_unique<elements>()) {}
graph::~graph() = default;

int graph::number_of_ids(const node&) const {
  return static_cast<int>(m_elements->nodes.size());
}
int graph::number_of_ids(const edge&) const {
  return static_cast<int>(m_elements->edges.size());
}

bool graph::Owns(const node& n) const {
  return n.m_data && n.m_data->owner == this;
}
bool graph::Owns(const edge& e) const {
  return e.m_data && e.m_data->owner == this;
}

node graph::new_node() {
  // The id is the count before the new record is added: the third node gets 2. Hidden nodes keep
  // their records, so no id is given twice.
  m_elements->nodes.push_back({number_of_ids(node()), this, true, {}, {}});
  node_data& data = m_elements->nodes.back();
  data.place = m_nodes.insert(m_nodes.end(), node(&data));
  return node(&data);
}

edge graph::new_edge(const node& source, const node& target) {
  // A refused edge comes back null and uses up no id.
  if (!Owns(source) || !Owns(target) || !source.m_data->visible || !target.m_data->visible) return {};
  m_elements->edges.push_back({number_of_ids(edge()), this, source.m_data, target.m_data, false, false, {}, {}, {}});
  Show(m_elements->edges.back());
  return edge(&m_elements->edges.back());
}

// Needs a hidden edge with both ends visible. A second call for a visible edge would list it twice
// and lose the first positions.
void graph::Show(edge_data& data) {
  const edge e(&data);
  data.visible = true;
  data.place = m_edges.insert(m_edges.end(), e);
  data.placeAtSource = data.source->edges.insert(data.source->edges.end(), e);
  if (data.source != data.target) data.placeAtTarget = data.target->edges.insert(data.target->edges.end(), e);
}

void graph::hide_edge(const edge& e) {
  if (!Owns(e) || !e.m_data->visible) return;
  // Fetched before anything is erased, since e may itself be an element of one of these lists.
  edge_data& data = *e.m_data;
  data.visible = false;
  m_edges.erase(data.place);
  if (data.source != data.target) data.target->edges.erase(data.placeAtTarget);
  data.source->edges.erase(data.placeAtSource);
}

void graph::restore_edge(const edge& e) {
  if (!Owns(e) || e.m_data->visible || e.m_data->deleted) return;
  if (e.m_data->source->visible && e.m_data->target->visible) Show(*e.m_data);
}

void graph::del_edge(const edge& e) {
  if (!Owns(e)) return;
  const edge kept = e;  // the argument may stand in a list that loses it
  hide_edge(kept);
  // The record stays, so other handles to the edge still give its id and ends, but restore_edge
  // now refuses it.
  kept.m_data->deleted = true;
}

FRStlList<edge> graph::hide_node(const node& n) {
  if (!Owns(n) || !n.m_data->visible) return {};
  node_data& data = *n.m_data;
  // A copy, because hide_edge shrinks data.edges during the loop. The caller needs it to bring the
  // edges back, as restore_node restores the node alone.
  const FRStlList<edge> hidden = data.edges;
  for (const edge& e : hidden) hide_edge(e);
  data.visible = false;
  m_nodes.erase(data.place);
  return hidden;
}

void graph::restore_node(const node& n) {
  if (!Owns(n) || n.m_data->visible) return;
  n.m_data->visible = true;
  n.m_data->place = m_nodes.insert(m_nodes.end(), n);
}

// ---- edges between two nodes

namespace {

/// Walks the shorter list of edges, since one of the nodes may be a plate with thousands of
/// holes. `found` answers whether to go on.
template <class Found>
void WalkEdgesBetween(const node& a, const node& b, const Found& found) {
  // With 4000 edges at a and 3 at b, only the 3 are looked at.
  const bool fromB = a.degree() >= b.degree();
  const node near = fromB ? b : a, far = fromB ? a : b;
  for (auto e = near.inout_edges_begin(); e != near.inout_edges_end(); ++e) {
    if (near.opposite(*e) == far && !found(*e)) return;
  }
}

}  // namespace

edge first_edge_between(const node& a, const node& b) {
  edge first;
  WalkEdgesBetween(a, b, [&](const edge& e) {
    first = e;
    return false;
  });
  return first;
}

void edges_between(const node& a, const node& b, FRStlList<edge>& out) {
  WalkEdgesBetween(a, b, [&](const edge& e) {
    out.push_back(e);
    return true;
  });
}

// ---- algorithms

algorithm::~algorithm() = default;

int bfs::run(graph& g) {
  reset();
  bool isVisible = false;
  // A start that isn't visible in g leaves m_visited empty, and the result is still 1.
  for (const node& n : g.nodes()) isVisible |= n == m_start;
  if (!isVisible) return 1;

  // Counts from 1 because 0 means not reached yet: neighbours of the start get 2, theirs 3.
  m_steps[m_start] = 1;
  m_visited.push_back(m_start);
  // m_visited is also the queue: nodes appended in the loop have their own turn later. Edges are
  // followed both ways, whatever their direction.
  for (const node& n : m_visited) {
    for (auto e = n.inout_edges_begin(); e != n.inout_edges_end(); ++e) {
      const node next = n.opposite(*e);
      if (m_steps[next]) continue;
      m_steps[next] = m_steps[n] + 1;
      m_visited.push_back(next);
    }
  }
  return 1;
}

void bfs::reset() {
  m_visited.clear();
  m_steps = {};
}

}  // namespace fr
}  // namespace GTL
