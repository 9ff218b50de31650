/*
 * Grows a match from one face of the part to a whole feature by applying rules. Match lays the
 * first symbol and has to succeed before VerifyMatch, which applies rules until none fits and then
 * asks Accept. Each step turns the current UdfGraphMap into the next one: the GTL matcher looks
 * for the rule's context around what is placed already, and the images found pass to the result
 * symbol. When a result is refused, Rematch goes back to the last saved state and asks for another
 * match.
 */
#include "udf/templates/grammar.h"

#include "udf/templates/graph_matcher.h"

namespace {

/// What the context's elements lie on before the search, through the symbol that lies there now.
template <class Elements, class Map>
Map ImagesThrough(const Elements& elements, const Map& counterparts, const Map& images) {
  Map found;
  for (const auto& element : elements) {
    // If a left node lies on part node 7 and its counterpart in the context is C, then C is found
    // to lie on 7.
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
             const GTL::graph_map<Element>& imagesBefore, const GTL::bimatch& match, FRStlList<Element>& used) {
  for (const Element& element : elements) {
    // Elements that had an image before this rule are left out: whether they count as used was
    // settled when they were placed.
    if (consumed.get(element) != 1 || HasImage(imagesBefore, element) || !match.marked(element)) continue;
    used.push_back(match.image(element));
  }
}

template <class Element>
GTL::graph_map<Element> ResultImages(const std::list<Element>& elements, const GTL::graph_map<Element>& counterparts,
                                     const GTL::bimatch& match) {
  GTL::graph_map<Element> images;
  for (const Element& element : elements) {
    const Element counterpart = counterparts.get(element);
    // An element whose counterpart wasn't matched gets no image.
    if (match.marked(counterpart)) images[element] = match.image(counterpart);
  }
  return images;
}

}  // namespace

UdfGrammarRule::UdfGrammarRule(const UdfGraphSymbol& leftSymbol, const UdfGraphSymbol& contextSymbol,
                               const UdfGraphSymbol& resultSymbol, const GTL::graph_map<GTL::node>& leftMap)
    : left(&leftSymbol), context(&contextSymbol), result(&resultSymbol), leftNodes(leftMap) {
  // Every arc of the context is consumed unless the rule's maker changes that, whereas nodes are
  // consumed only when the maker marks them.
  consumedArcs.fill(context->graph->number_of_ids(GTL::edge()), 1);
  GTL::node_map<int> isListed;
  const auto list = [&](const GTL::node& n) {
    if (n.id() < 0 || isListed[n]) return;
    isListed[n] = 1;
    order.push_back(n);
  };
  // Nodes that the left symbol has placed come first, so the search begins from known images. The
  // rest follows in breadth-first order from the first of them, and the lambda drops repeats.
  for (const GTL::node& n : left->graph->GetBaseNodes()) list(leftNodes.get(n));
  for (const GTL::node& n : left->graph->GetFeatureNodes()) list(leftNodes.get(n));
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
  // States saved for an earlier start would otherwise be resumed for this one.
  m_savedStates.clear();
  const UdfGraphSymbol* const symbol = FirstSymbol();
  if (!symbol || symbol->graph->number_of_nodes() == 0) return 0;
  const GTL::node first = symbol->graph->nodes().front();
  // A face that already belongs to a feature can't start another one, but may still serve as a
  // base face.
  if (symbol->graph->FeatureFlag(first) && part.IsNodeMarked(start)) return 0;
  if (!MatchAttributes(symbol->graph->Record(first), part.Record(start))) return 0;

  m_state = {};
  m_state.current.source = symbol;
  m_state.current.target = &part;
  m_state.current.nodes[first] = start;
  m_state.current.usedNodes.push_back(start);
  m_state.previous = m_state.current;
  return 1;
}

int UdfGrammar::VerifyMatch() {
  // Ends when no rule has the current symbol on its left or finds its context. A faceset grammar
  // takes one round, since its only rule leads from the first symbol to the whole one.
  while (ApplyFirstRule()) {
  }
  return Accept() || Rematch();
}

int UdfGrammar::ApplyFirstRule() {
  // Rules are tried in the order they were added, and the first that fits wins.
  for (const UdfGrammarRule& rule : m_rules) {
    if (!ApplyRule(rule)) continue;
    // Saved after the rule was applied, so the state holds both the match to go on from and, in
    // `previous`, the map to repeat the rule on.
    if (rule.savesState) m_savedStates.push_back(m_state);
    return 1;
  }
  return 0;
}

int UdfGrammar::ApplyRule(const UdfGrammarRule& rule) {
  // A resumed state repeats its last rule, so it begins from the map before that rule instead of
  // the rule's result.
  const UdfGraphMap from = m_state.isResumed ? m_state.previous : m_state.current;
  if (from.source != rule.left || !from.target) return 0;
  const UdfTemplateGraph &left = *rule.left->graph, &result = *rule.result->graph;
  UdfTemplateGraph& context = *rule.context->graph;

  const auto nodeImages = ImagesThrough(left.nodes(), rule.leftNodes, from.nodes);
  const auto arcImages = ImagesThrough(left.edges(), rule.leftArcs, from.arcs);
  FRStlList<GTL::edge> arcs;
  for (const GTL::edge& e : left.edges()) {
    if (HasImage(rule.leftArcs, e)) arcs.push_back(rule.leftArcs.get(e));
  }
  GTL::bimatch match(&context, from.target, rule.order, nodeImages, arcs, arcImages, from.usedNodes, from.usedArcs,
                     rule.nodeMatchMarks, rule.arcMatchMarks);
  // The old match means something only for the same context. A rule with another context starts a
  // fresh search.
  if (m_state.isResumed && m_state.context == rule.context) {
    match.set_rematch(1);
    match.set_rematching(m_state.contextNodes);
  }
  if (!UdfGraphMatcher(&match, context, *from.target).run(*from.target)) return 0;

  UdfGraphMap next;
  next.source = rule.result;
  next.target = from.target;
  next.nodes = ResultImages(result.nodes(), rule.resultNodes, match);
  next.arcs = ResultImages(result.edges(), rule.resultArcs, match);
  // Used elements add up over the rules: the earlier ones are kept and those consumed here are
  // added.
  next.usedNodes = from.usedNodes;
  next.usedArcs = from.usedArcs;
  Consume(context.nodes(), rule.consumedNodes, nodeImages, match, next.usedNodes);
  Consume(context.edges(), rule.consumedArcs, arcImages, match, next.usedArcs);

  // Clears isResumed, so that the next rule goes on from the new result.
  m_state = {next, from, rule.context, match.GetNodeMapping(), false};
  return 1;
}

/// Takes back the last saved result and looks for the one after it.
int UdfGrammar::Rematch() {
  if (m_savedStates.empty()) return 0;
  m_state = m_savedStates.back();
  m_savedStates.pop_back();
  m_state.isResumed = true;
  // If no further match exists here, the next older state is tried, until none is left. A rule
  // that saves its state does so again when it succeeds, which keeps the matches after it within
  // reach.
  return ApplyFirstRule() ? VerifyMatch() : Rematch();
}
