/*
 * Turns the faces of a faceset template into a grammar with two symbols and one rule: a lone start
 * face is replaced by the whole graph. From template data, the graph is built, the start face
 * chosen and reported back, and the kinds relaxed before Build makes the symbols. The other
 * constructor gets a finished graph and goes straight to Build. Ids reads the host's numbers
 * through the data's map at each call, or returns the saved ones when there is no data.
 */
#include "udf/templates/faceset_grammar.h"
#include "foundation/entity_lists.h"

#include <tuple>

namespace {

/// Larger for faces that few others resemble: the fewer starts fit, the fewer searches are made.
auto Distinction(const UdfFaceData& face, int degree) {
  // Tuples compare from left to right, so a later field only breaks ties: one inner loop beats
  // none, whatever the edges are like. Transitions are negated, so fewer of them rank higher.
  return std::make_tuple(face.InnerLoops, face.ConcaveVertexChains, face.ConvexCoedges + face.ConcaveCoedges, degree,
                         -face.ConvexityTransitions, face.SurfaceCode);
}

void Relax(UdfTemplateGraph& graph, const UdfFacesetTemplateOptions& options) {
  // A negative tolerance leaves the one that each kind has.
  constexpr double kNoTolerance = -1.0;
  if (options.GetRelaxAngle()) graph.RelaxKinds(UdfKindGroup::angle, 0, options.GetAngleTol());
  if (options.GetRelaxAxes() || options.GetRelaxGeom()) graph.RelaxKinds(UdfKindGroup::axes, 0, options.GetAxesTol());
  if (options.GetRelaxGeom()) graph.RelaxKinds(UdfKindGroup::geometry, 0, kNoTolerance);
  if (options.GetRelaxTopol()) graph.RelaxKinds(UdfKindGroup::topology, 0, kNoTolerance);
}

template <class Element>
GTL::graph_map<Element> Identity(const std::list<Element>& elements) {
  GTL::graph_map<Element> map;
  for (const Element& element : elements) map[element] = element;
  return map;
}

}  // namespace

GTL::node ChooseStartNode(UdfTemplateGraph& graph) {
  graph.HideBaseFaces();  // contacts with them don't count
  GTL::node best;
  const auto distinction = [&](const GTL::node& n) { return Distinction(graph.Record(n).Face.Data, n.degree()); };
  for (const GTL::node& n : graph.nodes()) {
    // A node that was never assigned has a negative id, so the first node is taken as it comes. Of
    // equals the earliest stays.
    if (best.id() < 0 || distinction(n) > distinction(best)) best = n;
  }
  graph.RestoreHidden();
  return best;
}

UdfFacesetGrammar::UdfFacesetGrammar(UdfFacesetTemplateData& data) : m_data(&data) {
  const UdfFacesetTemplateOptions& options = data.GetOptions();
  const MODENT_LIST baseFaces = options.GetRelaxBase() ? MODENT_LIST() : EntitiesOf(data.GetBaseFaces());
  auto graph = std::make_unique<UdfTemplateGraph>(EntitiesOf(data.GetFeatureFaces()), baseFaces);
  const GTL::node start = ChooseStartNode(*graph);
  // Without a feature face no symbol is added, and Match then refuses every start.
  if (start.id() < 0) return;
  data.SetClueFace(graph->Face(start));
  // Has to come before Build, which copies the start face's attributes into the first symbol; they
  // would stay strict there otherwise.
  Relax(*graph, options);
  Build(std::move(graph), start);
}

UdfFacesetGrammar::UdfFacesetGrammar(std::unique_ptr<UdfTemplateGraph> graph, const GTL::node& start,
                                     const UdfHostIds& ids)
    : m_savedIds(ids) {
  Build(std::move(graph), start);
}

UdfHostIds UdfFacesetGrammar::Ids() const {
  const UdfEntityMap* const map = m_data ? m_data->GetMap() : nullptr;
  if (!map || !m_template) return m_savedIds;
  UdfHostIds ids;
  for (const GTL::node& n : m_template->nodes()) ids.faces[n] = map->GetId(m_template->Face(n));
  for (const GTL::edge& e : m_template->edges())
    ids.edges[e] = map->GetId(m_template->Record(e).Arc.First.Coedge.edge());
  return ids;
}

void UdfFacesetGrammar::Build(std::unique_ptr<UdfTemplateGraph> graph, const GTL::node& start) {
  // Copies the start face while the graph is still here; the next line moves it away.
  const UdfGraphSymbol& first = AddSymbol(std::make_unique<UdfTemplateGraph>(*graph, start));
  const UdfGraphSymbol& whole = AddSymbol(std::move(graph));
  GTL::graph_map<GTL::node> startInWhole;
  startInWhole[first.graph->nodes().front()] = start;
  UdfGrammarRule rule(first, whole, whole, startInWhole);
  // Context and result are the same symbol, so each element is its own counterpart.
  rule.resultNodes = Identity(whole.graph->nodes());
  rule.resultArcs = Identity(whole.graph->edges());
  AddRule(std::move(rule));
  m_template = whole.graph.get();
  m_start = start;
}
