#include "udf/templates/grammar.h"

#include "udf/templates/graph_matcher.h"

namespace {

/// What the context's elements lie on before the search, through the symbol that lies there now.
template <class Elements, class Map>
Map ImagesThrough(const Elements& elements, const Map& counterparts, const Map& images) {
  Map found;
  for (const auto& element : elements) {
    const auto counterpart = counterparts.get(element);
    if (counterpart.id() >= 0) found[counterpart] = images.get(element);
  }
  return found;
}

template <class Element>
bool HasImage(const GTL::graph_map<Element>& images, const Element& element) {
  return images.get(element).id() >= 0;
}

/// Adds what the match has taken and no later rule may take.
template <class Element>
void Consume(const std::list<Element>& elements, const GTL::id_map<Element, int>& consumed,
             const GTL::graph_map<Element>& images_before, const GTL::bimatch& match, FRStlList<Element>& used) {
  for (const Element& element : elements) {
    if (consumed.get(element) != 1 || HasImage(images_before, element) || !match.marked(element)) continue;
    used.push_back(match.image(element));
  }
}

template <class Element>
GTL::graph_map<Element> ResultImages(const std::list<Element>& elements, const GTL::graph_map<Element>& counterparts,
                                     const GTL::bimatch& match) {
  GTL::graph_map<Element> images;
  for (const Element& element : elements) {
    const Element counterpart = counterparts.get(element);
    if (match.marked(counterpart)) images[element] = match.image(counterpart);
  }
  return images;
}

}  // namespace

UdfGrammarRule::UdfGrammarRule(const UdfGraphSymbol& left_symbol, const UdfGraphSymbol& context_symbol,
                               const UdfGraphSymbol& result_symbol, const GTL::graph_map<GTL::node>& left_map)
    : left(&left_symbol), context(&context_symbol), result(&result_symbol), left_nodes(left_map) {
  consumed_arcs.fill(context->graph->number_of_ids(GTL::edge()), 1);
  GTL::node_map<int> is_listed;
  const auto list = [&](const GTL::node& n) {
    if (n.id() < 0 || is_listed[n]) return;
    is_listed[n] = 1;
    order.push_back(n);
  };
  for (const GTL::node& n : left->graph->GetBaseNodes()) list(left_nodes.get(n));
  for (const GTL::node& n : left->graph->GetFeatureNodes()) list(left_nodes.get(n));
  if (order.empty()) return;
  for (const GTL::node& n : context->graph->OrderFromStartNode(order.front())) list(n);
}

UdfGrammar::~UdfGrammar() = default;

const UdfGraphSymbol& UdfGrammar::AddSymbol(std::unique_ptr<UdfTemplateGraph> graph) {
  m_symbols.push_back(std::make_unique<UdfGraphSymbol>());
  m_symbols.back()->graph = std::move(graph);
  return *m_symbols.back();
}

int UdfGrammar::Match(UdfPartGraph& part, const GTL::node& start) {
  m_saved_states.clear();
  const UdfGraphSymbol* const symbol = FirstSymbol();
  if (!symbol || symbol->graph->number_of_nodes() == 0) return 0;
  const GTL::node first = symbol->graph->nodes().front();
  if (symbol->graph->FeatureFlag(first) && part.IsNodeMarked(start)) return 0;
  if (!MatchAttributes(symbol->graph->Record(first), part.Record(start))) return 0;

  m_state = {};
  m_state.current.source = symbol;
  m_state.current.target = &part;
  m_state.current.nodes[first] = start;
  m_state.current.used_nodes.push_back(start);
  m_state.previous = m_state.current;
  return 1;
}

int UdfGrammar::VerifyMatch() {
  while (ApplyFirstRule()) {
  }
  return Accept() || Rematch();
}

int UdfGrammar::ApplyFirstRule() {
  for (const UdfGrammarRule& rule : m_rules) {
    if (!ApplyRule(rule)) continue;
    if (rule.saves_state) m_saved_states.push_back(m_state);
    return 1;
  }
  return 0;
}

int UdfGrammar::ApplyRule(const UdfGrammarRule& rule) {
  const UdfGraphMap from = m_state.is_resumed ? m_state.previous : m_state.current;
  if (from.source != rule.left || !from.target) return 0;
  const UdfTemplateGraph &left = *rule.left->graph, &result = *rule.result->graph;
  UdfTemplateGraph& context = *rule.context->graph;

  const auto node_images = ImagesThrough(left.nodes(), rule.left_nodes, from.nodes);
  const auto arc_images = ImagesThrough(left.edges(), rule.left_arcs, from.arcs);
  FRStlList<GTL::edge> arcs;
  for (const GTL::edge& e : left.edges()) {
    if (HasImage(rule.left_arcs, e)) arcs.push_back(rule.left_arcs.get(e));
  }
  GTL::bimatch match(&context, from.target, rule.order, node_images, arcs, arc_images, from.used_nodes, from.used_arcs,
                     rule.node_match_marks, rule.arc_match_marks);
  if (m_state.is_resumed && m_state.context == rule.context) {
    match.set_rematch(1);
    match.set_rematching(m_state.context_nodes);
  }
  if (!UdfGraphMatcher(&match, context, *from.target).run(*from.target)) return 0;

  UdfGraphMap next;
  next.source = rule.result;
  next.target = from.target;
  next.nodes = ResultImages(result.nodes(), rule.result_nodes, match);
  next.arcs = ResultImages(result.edges(), rule.result_arcs, match);
  next.used_nodes = from.used_nodes;
  next.used_arcs = from.used_arcs;
  Consume(context.nodes(), rule.consumed_nodes, node_images, match, next.used_nodes);
  Consume(context.edges(), rule.consumed_arcs, arc_images, match, next.used_arcs);

  m_state = {next, from, rule.context, match.GetNodeMapping(), false};
  return 1;
}

/// Takes back the last saved result and looks for the one after it.
int UdfGrammar::Rematch() {
  if (m_saved_states.empty()) return 0;
  m_state = m_saved_states.back();
  m_saved_states.pop_back();
  m_state.is_resumed = true;
  return ApplyFirstRule() ? VerifyMatch() : Rematch();
}
