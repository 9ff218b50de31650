#pragma once

#include <memory>
#include <vector>

#include "fr/udf/matcher.h"
#include "udf/templates/template_graph.h"

// Features are recognised by rewriting graphs. A grammar starts by laying its first symbol, one
// face, on a face of the part. A rule replaces the symbol that lies there by a larger one, if what
// the rule asks for is found around it.

/// A graph that stands for a stage of recognition.
struct UdfGraphSymbol {
  std::unique_ptr<UdfTemplateGraph> graph;
};

struct UdfGrammarRule {
  /// Replaces `left` by `result` where `context` matches the part. Nodes of `left` that the map
  /// names lie where their counterparts in `context` will.
  UdfGrammarRule(const UdfGraphSymbol& left, const UdfGraphSymbol& context, const UdfGraphSymbol& result,
                 const GTL::graph_map<GTL::node>& leftNodes);

  const UdfGraphSymbol* left;
  const UdfGraphSymbol* context;
  const UdfGraphSymbol* result;
  GTL::graph_map<GTL::node> leftNodes;  // from `left` to `context`
  GTL::graph_map<GTL::edge> leftArcs;
  GTL::graph_map<GTL::node> resultNodes;  // from `result` to `context`, which a rule's maker fills
  GTL::graph_map<GTL::edge> resultArcs;
  GTL::node_map<int> consumedNodes;  // of `context`: no later rule may use their images
  GTL::arc_map<int> consumedArcs;
  GTL::node_map<int> nodeMatchMarks;  // may lie on what is used already
  GTL::arc_map<int> arcMatchMarks;
  /// A refused result is followed by the next match of the context.
  bool savesState = false;
  std::list<GTL::node> order;  // in which the context's nodes are matched
};

/// How a symbol lies on the part.
struct UdfGraphMap {
  const UdfGraphSymbol* source = nullptr;
  UdfPartGraph* target = nullptr;
  GTL::graph_map<GTL::node> nodes;
  GTL::graph_map<GTL::edge> arcs;
  FRStlList<GTL::node> usedNodes;
  FRStlList<GTL::edge> usedArcs;
};

class UdfGrammar {
 public:
  UdfGrammar() = default;
  virtual ~UdfGrammar();
  UdfGrammar(const UdfGrammar&) = delete;
  UdfGrammar& operator=(const UdfGrammar&) = delete;

  /// The first symbol is the start.
  const UdfGraphSymbol& AddSymbol(std::unique_ptr<UdfTemplateGraph> graph);
  void AddRule(UdfGrammarRule rule) { m_rules.push_back(std::move(rule)); }

  /// Lays the first symbol on a node of the part; 0 when it doesn't fit there.
  int Match(UdfPartGraph& part, const GTL::node& start);
  /// Applies rules while any applies, then answers whether the result is a feature.
  int VerifyMatch();
  const UdfGraphMap& Current() const { return m_state.current; }

 protected:
  virtual int Accept() const { return 0; }
  const UdfGraphSymbol* FirstSymbol() const { return m_symbols.empty() ? nullptr : m_symbols.front().get(); }

 private:
  struct State {
    UdfGraphMap current;
    UdfGraphMap previous;  // before the last rule
    const UdfGraphSymbol* context = nullptr;
    GTL::graph_map<GTL::node> contextNodes;  // the match of the last rule's context
    bool isResumed = false;
  };

  int ApplyFirstRule();
  int ApplyRule(const UdfGrammarRule& rule);
  int Rematch();

  std::vector<std::unique_ptr<UdfGraphSymbol>> m_symbols;
  std::vector<UdfGrammarRule> m_rules;
  State m_state;
  std::vector<State> m_savedStates;
};
