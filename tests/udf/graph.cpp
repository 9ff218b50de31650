/*
 * Checks the graph classes beneath the template search: hiding and restoring, breadth-first
 * search, ordering, reading from text, and the matcher that maps a pattern graph into a target.
 * Graphs are built from lists of node numbers, and results are compared as lists of ids, so the
 * order of elements is tested along with their number. Matcher tests set up a bimatch, give labels
 * to a LabelMatcher where needed, run it and read the images from the bimatch.
 */
#include <gtest/gtest.h>

#include "fr/udf/matcher.h"
#include "tests/scratch_file.h"

namespace {

template <class List>
std::vector<int> Ids(const List& elements) {
  std::vector<int> ids;
  for (const auto& element : elements) ids.push_back(element.id());
  return ids;
}
std::vector<int> EdgesAt(const GTL::node& n) {
  std::vector<int> ids;
  for (auto e = n.inout_edges_begin(); e != n.inout_edges_end(); ++e) ids.push_back(e->id());
  return ids;
}
using Order = std::vector<int>;

// In a new graph the ids count up from 0, so n[i] and e[i] have id i. The vectors keep the handles
// of hidden elements, which the graph's own lists no longer show.
struct Graph : GTL::graph {
  Graph(int nodes, std::initializer_list<std::pair<int, int>> edges, bool directed = false) {
    if (!directed) make_undirected();
    for (int i = 0; i < nodes; ++i) n.push_back(new_node());
    for (const auto& [from, to] : edges) e.push_back(new_edge(n[from], n[to]));
  }
  std::vector<GTL::node> n;
  std::vector<GTL::edge> e;
};

}  // namespace

TEST(Graph, RestoredElementsGoToTheEnd) {
  Graph g(4, {{0, 1}, {1, 2}, {2, 3}, {3, 0}, {0, 2}});
  FRStlList<GTL::edge> hidden = g.hide_node(g.n[0]);
  EXPECT_EQ(Ids(hidden), (Order{0, 3, 4}));
  hidden.splice(hidden.end(), g.hide_node(g.n[1]));
  EXPECT_EQ(Ids(g.edges()), (Order{2}));
  g.restore_edge(g.e[0]);
  EXPECT_EQ(Ids(g.edges()), (Order{2})) << "its ends are hidden";

  for (int twice = 0; twice < 2; ++twice) {
    // Nodes come first, since an edge is not restored while its ends are hidden. The second round
    // restores what is visible already and must change nothing, not even the order.
    g.restore_node(g.n[0]);
    g.restore_node(g.n[1]);
    for (const GTL::edge& e : hidden) g.restore_edge(e);
    EXPECT_EQ(Ids(g.nodes()), (Order{2, 3, 0, 1}));
    EXPECT_EQ(Ids(g.edges()), (Order{2, 0, 3, 4, 1}));
    EXPECT_EQ(EdgesAt(g.n[2]), (Order{2, 4, 1}));
  }

  g.del_edge(g.e[4]);
  // A deleted edge is gone for good, unlike a hidden one: node 2 keeps edges 2 and 1.
  g.restore_edge(g.e[4]);
  EXPECT_EQ(g.n[2].degree(), 2);
  EXPECT_EQ(g.new_edge(g.n[0], g.n[2]).id(), 5) << "ids are never given twice";
}

TEST(Graph, IsSearchedNearestFirst) {
  Graph g(6, {{0, 2}, {0, 1}, {1, 2}, {1, 2}, {3, 3}, {2, 3}, {4, 4}});
  GTL::bfs search;
  search.start_node(g.n[0]);
  search.run(g);
  // Node 2 comes before 1 because the edge to it was added first. Nodes 4 and 5 can't be reached
  // and are left out, with level -1.
  EXPECT_EQ(Ids(search), (Order{0, 2, 1, 3}));
  EXPECT_EQ(search.level(g.n[3]), 2);
  EXPECT_EQ(search.level(g.n[4]), -1);
  EXPECT_EQ(g.n[3].degree(), 2) << "a loop counts once";
}

TEST(Graph, NodesAreOrderedBehindThoseThatPointToThem) {
  Graph tree(4, {{2, 0}, {3, 2}, {3, 1}}, true);
  GTL::dag order;
  EXPECT_EQ(order.run(tree), 1);
  EXPECT_EQ(Ids(order), (Order{3, 1, 2, 0}));
  // Edges hidden during the run are back once all nodes are ordered; in the ring below one is not.
  EXPECT_EQ(tree.edges().size(), 3u);

  Graph ring(3, {{0, 1}, {1, 2}, {2, 0}}, true);
  order.reset();
  EXPECT_EQ(order.run(ring), 1);
  EXPECT_EQ(Ids(order), (Order{0, 1, 2}));
  EXPECT_EQ(Ids(ring.edges()), (Order{0, 1})) << "the edge that closed the ring stays hidden";
}

TEST(Graph, IsReadFromAFile) {
  const ScratchFile file("graph.gml");
  const auto load = [&](GTL::graph& g, const std::string& text) {
    file.Write(text);
    int badLine = 0;
    // The lambda turns the result round: load gives nonzero for success, the lambda gives 0 for
    // success and otherwise the line at which reading failed.
    return g.load(file.path.c_str(), &badLine) ? 0 : badLine;
  };
  GTL::graph g;
  EXPECT_EQ(load(g,
                 "# drawn by hand\r\nCreator \"a ] b\"\r\ngraph [ directed 1 edge [ source 7 target -3 ]\n"
                 "node [ id -3 graphics [ x 1.5 at [ y 2 ] ] ] node [ id 7 label \"#\" ] ]"),
            0);
  ASSERT_EQ(g.number_of_nodes(), 2);
  // Nodes are numbered as they appear in the text, so -3 becomes 0 and 7 becomes 1. The edge is
  // written before both and has to be joined up later.
  EXPECT_EQ(g.edges().front().source().id(), 1);
  EXPECT_EQ(g.nodes().front().indeg(), 1);

  const struct {
    const char* text;
    int line;
  } damaged[] = {
      {"", 1},
      {"graph [\n node [ id 1 ]\n", 3},
      {"graph [\n node [ id 1 ] ]\n]", 3},
      {"graph [\n node [ id one ] ]", 2},
      {"graph [\n node [ label \"a\nb\" ] ]", 3},
      {"graph [\n node [ id 1 ]\n node [ id 1 ] ]", 3},
      {"graph [ node [ id 1 ]\n edge [ source 1 target 2 ] ]", 2},
      {"graph [\n label \"open ] ]", 2},
      {"graph [ node [ id 1 ] \n 5 ]", 2},
  };
  for (const auto& c : damaged) {
    GTL::graph unchanged;
    EXPECT_EQ(load(unchanged, c.text), c.line) << c.text;
    EXPECT_EQ(unchanged.number_of_nodes(), 0) << c.text;
  }
  EXPECT_EQ(g.load("no such file"), 0);
}

namespace {

/// Nodes and arcs fit when their labels are equal.
struct LabelMatcher : GTL::matcher {
  using matcher::matcher;
  // Index 0 holds the pattern's labels and 1 the target's. Nodes without a label fit each other.
  int node_compatible(const GTL::node& a, const GTL::node& b, GTL::bimatch*) override {
    return node_labels[0][a] == node_labels[1][b];
  }
  int arc_compatible(const GTL::edge& a, const GTL::edge& b, GTL::bimatch*) override {
    return arc_labels[0][a] == arc_labels[1][b];
  }
  GTL::node_map<int> node_labels[2];
  GTL::arc_map<int> arc_labels[2];
};

GTL::bimatch Problem(Graph& pattern, Graph& target, int startImage, int sharedNode = -1) {
  GTL::graph_map<GTL::node> images;
  // The pattern's first node is tied to its image in advance, and that image is also listed as in
  // use. Both graphs are passed on by address and must outlive the problem.
  images[pattern.n[0]] = target.n[startImage];
  GTL::node_map<int> nodesShare;
  GTL::arc_map<int> arcsShare;
  if (sharedNode >= 0) nodesShare[pattern.n[sharedNode]] = 1, arcsShare.fill(2, 1);
  return {&pattern, &target, pattern.nodes(), images, {}, {}, {target.n[startImage]}, {}, nodesShare, arcsShare};
}
Order Images(const Graph& pattern, const GTL::bimatch& match) {
  Order ids;
  for (const GTL::node& n : pattern.n) ids.push_back(match.marked(n) ? match.image(n).id() : -1);
  return ids;
}

}  // namespace

TEST(Matcher, TakesBackWhatLeadsNowhere) {
  Graph path(3, {{0, 1}, {1, 2}});
  Graph target(5, {{0, 1}, {0, 2}, {2, 3}, {3, 4}});  // 1 is a dead end
  GTL::bimatch match = Problem(path, target, 0);
  EXPECT_EQ(LabelMatcher(&match).run(target), 1);
  // Node 1 is tried on target node 1 first, where the path can't go on. That node and arc 0 must
  // be given back before 2 and 3 are taken, or they would show up in the lists below.
  EXPECT_EQ(Images(path, match), (Order{0, 2, 3}));
  EXPECT_EQ(Ids(match.g2_nodes()), (Order{0, 2, 3}));
  EXPECT_EQ(Ids(match.g2_arcs()), (Order{1, 2}));

  GTL::bimatch noStart(&path, &target, path.nodes(), {}, {}, {}, {}, {}, {}, {});
  EXPECT_EQ(LabelMatcher(&noStart).run(target), 0);

  GTL::bimatch shared = Problem(path, target, 1, 2);
  EXPECT_EQ(LabelMatcher(&shared).run(target), 1);
  EXPECT_EQ(Images(path, shared), (Order{1, 0, 1})) << "a node that may share takes what is in use first";
}

TEST(Matcher, TriesNoOrdersOfEqualNeighboursInVain) {
  constexpr int kLeaves = 30;
  Graph pattern(1 + kLeaves, {}), target(1 + kLeaves, {});
  for (int i = 1; i <= kLeaves; ++i)
    pattern.new_edge(pattern.n[0], pattern.n[i]), target.new_edge(target.n[0], target.n[i]);
  GTL::bimatch match = Problem(pattern, target, 0);
  LabelMatcher matcher(&match);
  matcher.node_labels[0][pattern.n[kLeaves]] = matcher.node_labels[0][pattern.n[kLeaves - 1]] = 7;
  matcher.node_labels[1][target.n[1]] = 7;
  // Two pattern leaves need the label 7 and one target leaf has it. The other 28 pattern leaves
  // fit 29 target leaves in 29! ways, so trying them all would never end. The failed run must also
  // leave the problem as it was, because it is run again after the second label is set.
  EXPECT_EQ(matcher.run(target), 0);
  matcher.node_labels[1][target.n[2]] = 7;
  EXPECT_EQ(matcher.run(target), 1);
}

TEST(Matcher, GoesOnAfterASolution) {
  Graph path(3, {{0, 1}, {1, 2}});
  Graph square(4, {{0, 1}, {1, 2}, {2, 3}, {3, 0}, {0, 2}});
  std::vector<Order> solutions;
  GTL::graph_map<GTL::node> previous;
  // A new problem is set up in each round and told the previous solution, from which the search
  // goes on. The loop has no other end than the first run that finds nothing.
  for (int on = 0;; on = 1) {
    GTL::bimatch match = Problem(path, square, 0);
    match.set_rematch(on);
    match.set_rematching(previous);
    if (!LabelMatcher(&match).run(square)) break;
    solutions.push_back(Images(path, match));
    EXPECT_EQ(match.marked(path.e[0]) + match.marked(path.e[1]), 2);
    previous = match.GetNodeMapping();
  }
  EXPECT_EQ(solutions, (std::vector<Order>{{0, 1, 2}, {0, 2, 1}, {0, 2, 3}, {0, 3, 2}}));
}

TEST(Matcher, FindsArcsSideBySideInAnyOrder) {
  Graph pattern(2, {{0, 1}, {0, 1}});
  Graph target(2, {{0, 1}, {0, 1}});
  GTL::bimatch match = Problem(pattern, target, 0);
  LabelMatcher matcher(&match);
  matcher.arc_labels[0][pattern.e[0]] = matcher.arc_labels[1][target.e[1]] = 7;
  EXPECT_EQ(matcher.run(target), 1);
  EXPECT_EQ(match.image(pattern.e[0]), target.e[1]);
  EXPECT_EQ(match.image(pattern.e[1]), target.e[0]);
}

TEST(Matcher, TakesBackOnlyWhatItTook) {
  Graph pattern(3, {{0, 1}, {1, 2}, {2, 0}});
  Graph target(4, {{0, 1}, {0, 2}, {0, 3}, {1, 2}});
  GTL::graph_map<GTL::node> images;
  GTL::graph_map<GTL::edge> arcImages;
  images[pattern.n[0]] = target.n[0];
  arcImages[pattern.e[1]] = target.e[3];
  // The image of arc 1 is given in advance. No target node has the label 7, so the run fails and
  // takes back its own steps, but the given node and arc must stay matched.
  GTL::bimatch match(&pattern, &target, pattern.nodes(), images, {pattern.e[1]}, arcImages, {target.n[0]}, {}, {}, {});
  LabelMatcher matcher(&match);
  matcher.node_labels[0][pattern.n[2]] = 7;
  EXPECT_EQ(matcher.run(target), 0);
  EXPECT_EQ(Ids(match.g2_nodes()), (Order{0}));
  EXPECT_EQ(Ids(match.g2_arcs()), (Order{}));
  EXPECT_TRUE(match.marked(pattern.e[1]));
}
