#include "fr/udf/matcher.h"

#include <algorithm>
#include <vector>

#include "udf/graphs/assignment.h"

namespace GTL {
inline namespace fr {

namespace {

template <class T>
bool Contains(const FRStlList<T>& list, const T& element) {
  return std::find(list.begin(), list.end(), element) != list.end();
}

bool ByDegree(const node& a, const node& b) {
  return a.degree() < b.degree();
}

}  // namespace

bimatch::bimatch(graph* graph1, graph* graph2, const FRStlList<node>& nodes, const graph_map<node>& nodeImages,
                 const FRStlList<edge>& arcs, const graph_map<edge>& arcImages, const FRStlList<node>& usedNodes,
                 const FRStlList<edge>& usedArcs, const node_map<int>& nodeMatchMarks,
                 const arc_map<int>& arcMatchMarks)
    : m_graph1(graph1),
      m_graph2(graph2),
      m_nodeImages(nodeImages),
      m_arcImages(arcImages),
      m_nodeMatchMarks(nodeMatchMarks),
      m_arcMatchMarks(arcMatchMarks) {
  if (!graph1 || !graph2) return;
  m_nodeMarks.fill(graph1->number_of_ids(node()), 0);
  m_arcMarks.fill(graph1->number_of_ids(edge()), 0);
  m_usedNodes = usedNodes;
  m_usedArcs = usedArcs;
  for (const node& n : nodes) image(n) != node() ? mark(n) : m_nodes.push_back(n);
  for (const edge& e : arcs) image(e) != edge() ? mark(e) : m_arcs.push_back(e);
}

int matcher::run(graph& g) {
  init_handler(g);
  m_failures = m_allFailures = 0;
  position start = m_match->g1_nodes_begin();
  if (m_match->rematch() && start != m_match->g1_nodes_end()) {
    start = std::prev(m_match->g1_nodes_end());
    replay_previous_solution(start);
  }
  const int found = match(start);
  end_handler(found);
  return found;
}

/// Puts the nodes before the last back on their images, so that the search goes on where it
/// stopped, with everything marked as taken that was taken then.
void matcher::replay_previous_solution(position last) {
  m_replayed.clear();
  for (position p = m_match->g1_nodes_begin(); p != last; ++p) {
    const node image = m_match->rematch_node(*p);
    arc_pairs& arcs = m_replayed.emplace_back();
    verify_neigborhood(*p, image, arcs);
    mark_node(*p, image);
    mark_arcs(arcs);
  }
}

/// Maps the nodes from here on. A search that goes on after a solution also takes back the nodes
/// before, one by one.
int matcher::match(position p) {
  if (map(p)) return 1;
  if (!m_match->rematch() || p == m_match->g1_nodes_begin()) return 0;
  --p;
  unmark_arcs(m_replayed.back());
  m_replayed.pop_back();
  unmark_node(*p);
  return match(p);
}

int matcher::map(position p) {
  if (p == m_match->g1_nodes_end()) return 1;
  const node u = *p;
  if (is_hopeless(u)) return 0;
  const FRStlList<node> candidates = get_prospective_images(u);
  pre_node_match_handler(u, candidates);
  for (const node& w : candidates) {
    arc_pairs arcs;
    if (node_marked_handler(u, w) || !node_compatible(u, w, m_match) || !verify_neigborhood(u, w, arcs)) continue;
    mark_node(u, w);
    mark_arcs(arcs);
    if (map(std::next(p))) return 1;
    unmark_arcs(arcs);
    unmark_node(u);
    if (is_hopeless(u)) return 0;
  }
  ++m_failures;
  ++m_allFailures;
  return 0;
}

/// Around a face with many equal neighbours there are more ways to go wrong than can be tried. So a
/// search that has failed many times looks now and then whether what is left has room at all. And it ends some day:
/// what is found at all is found after a few thousand failures.
int matcher::is_hopeless(const node& u) {
  constexpr int kManyFailures = 1000, kMostFailures = 100000;
  if (m_allFailures > kMostFailures) return 1;
  if (m_failures < kManyFailures) return 0;
  if (!has_room_for(u)) return 1;
  m_failures = 0;
  return 0;
}

/// Whether u and all that lie beside it around its neighbours can still be mapped, as far as they
/// don't depend on each other.
int matcher::has_room_for(const node& u) {
  return std::all_of(u.inout_edges_begin(), u.inout_edges_end(), [&](const edge& arc) {
    return !m_match->marked(u.opposite(arc)) || has_room_around(u.opposite(arc));
  });
}

int matcher::has_room_around(const node& u) {
  std::vector<node> inner, outer;
  for (position p = m_match->g1_nodes_begin(); p != m_match->g1_nodes_end(); ++p) {
    if (m_match->match_marked_node(*p)) return 1;
    if (first_edge_between(u, *p) != edge()) inner.push_back(*p);
  }
  const node w = m_match->image(u);
  for (auto arc = w.inout_edges_begin(); arc != w.inout_edges_end(); ++arc) outer.push_back(w.opposite(*arc));
  std::sort(outer.begin(), outer.end());
  outer.erase(std::unique(outer.begin(), outer.end()), outer.end());
  return CanAssignAll(static_cast<int>(inner.size()), static_cast<int>(outer.size()), [&](int i, int j) {
    return m_match->marked(inner[i]) ? m_match->image(inner[i]) == outer[j] : would_fit(inner[i], outer[j]);
  });
}

/// Whether u could have w if it and its arcs were free.
int matcher::would_fit(const node& u, const node& w) {
  if (node_marked_handler(u, w) || !node_compatible(u, w, m_match)) return 0;
  return std::all_of(u.inout_edges_begin(), u.inout_edges_end(), [&](const edge& arc) {
    const node neighbour = u.opposite(arc);
    if (!m_match->marked(neighbour)) return true;
    FRStlList<edge> between;
    edges_between(w, m_match->image(neighbour), between);
    return std::any_of(between.begin(), between.end(),
                       [&](const edge& image) { return arc_compatible(arc, image, m_match) != 0; });
  });
}

/// The common neighbours of what u's neighbours are mapped to. Those in use come first if u may
/// share its image, else not at all.
FRStlList<node> matcher::get_prospective_images(const node& u) {
  FRStlList<node> images;
  for (auto arc = u.inout_edges_begin(); arc != u.inout_edges_end(); ++arc) {
    const node neighbour = u.opposite(*arc);
    if (m_match->marked(neighbour)) images.push_back(m_match->image(neighbour));
  }
  if (images.empty()) return {};

  FRStlList<node> common = nodes_neighbor_intersections(images);
  if (m_match->rematch_mode()) common.sort();
  if (m_match->rematch()) keep_later_images(u, common);

  FRStlList<node> candidates;
  for (const node& n : common) {
    if (!Contains(m_match->g2_nodes(), n)) {
      candidates.push_back(n);
    } else if (m_match->match_marked_node(u)) {
      candidates.push_front(n);
    }
  }
  return candidates;
}

/// While all nodes before u stand as in the previous solution, whatever u could take up to its own
/// image there has been tried.
void matcher::keep_later_images(const node& u, FRStlList<node>& candidates) {
  for (position p = m_match->g1_nodes_begin(); *p != u; ++p) {
    if (m_match->image(*p) != m_match->rematch_node(*p)) return;
  }
  const node previous = m_match->rematch_node(u);
  const auto isLater = [&](const node& n) { return previous < n; };
  candidates.erase(candidates.begin(), std::find_if(candidates.begin(), candidates.end(), isLater));
}

/// Starts from the image with fewest neighbours: another may be a plate with thousands of holes.
FRStlList<node> matcher::nodes_neighbor_intersections(const FRStlList<node>& images) {
  const node pivot = *std::min_element(images.begin(), images.end(), ByDegree);
  FRStlList<node> common;
  for (auto arc = pivot.inout_edges_begin(); arc != pivot.inout_edges_end(); ++arc) {
    const node n = pivot.opposite(*arc);
    const auto isNeighbour = [&](const node& image) { return first_edge_between(image, n) != edge(); };
    if (std::all_of(images.begin(), images.end(), isNeighbour)) common.push_back(n);
  }
  return common;
}

/// Whether every arc from u to a mapped neighbour has a counterpart at w; collects these.
bool matcher::verify_neigborhood(const node& u, const node& w, arc_pairs& arcs) {
  for (auto arc = u.inout_edges_begin(); arc != u.inout_edges_end(); ++arc) {
    const node neighbour = u.opposite(*arc);
    if (!m_match->marked(neighbour)) continue;
    const edge image = arc_image(*arc, w, m_match->image(neighbour), arcs);
    if (image == edge()) return false;
    arcs.emplace_back(*arc, image);
  }
  return true;
}

/// The first arc between the two images that fits and is free. Arcs side by side come in another
/// order on another part, so one that doesn't fit says nothing about the next. Only when there is
/// no other do two arcs of u share one.
edge matcher::arc_image(const edge& arc, const node& w, const node& neighbourImage, const arc_pairs& chosen) {
  FRStlList<edge> between;
  edges_between(w, neighbourImage, between);
  edge shared;
  for (const edge& candidate : between) {
    if (!m_match->match_marked_arc(arc) && Contains(m_match->g2_arcs(), candidate)) continue;
    if (!arc_compatible(arc, candidate, m_match)) continue;
    const auto isCandidate = [&](const auto& pair) { return pair.second == candidate; };
    if (std::none_of(chosen.begin(), chosen.end(), isCandidate)) return candidate;
    if (shared == edge()) shared = candidate;
  }
  return shared;
}

// What is taken last is given back first: so the last of the used elements is always the one to go.

void matcher::mark_node(const node& u, const node& w) {
  node_match_handler(u, w);
  m_match->set_image(u, w);
  m_match->mark(u);
  m_match->g2_nodes().push_back(w);
}

void matcher::unmark_node(const node& u) {
  node_unmatch_handler(u);
  m_match->unmark(u);
  m_match->g2_nodes().pop_back();
}

void matcher::mark_arcs(const arc_pairs& arcs) {
  for (const auto& [arc, image] : arcs) {
    m_match->set_image(arc, image);
    m_match->mark(arc);
    m_match->g2_arcs().push_back(image);
  }
}

void matcher::unmark_arcs(const arc_pairs& arcs) {
  for (const auto& [arc, image] : arcs) {
    m_match->unmark(arc);
    m_match->g2_arcs().pop_back();
  }
}

}  // namespace fr
}  // namespace GTL
