#pragma once

#include "fr/udf/template.h"
#include "udf/templates/grammar.h"

/// The numbers by which the host knows a template's faces and edges.
struct UdfHostIds {
  GTL::node_map<long> faces;
  GTL::edge_map<long> edges;
};

/// Recognises a set of faces: starts from the face that stands out most, and replaces it by the
/// whole template at once.
class UdfFacesetGrammar : public UdfGrammar {
 public:
  /// Matches nothing.
  UdfFacesetGrammar() = default;
  /// Tells the data which face it starts from.
  explicit UdfFacesetGrammar(UdfFacesetTemplateData& data);  // which must live as long
  UdfFacesetGrammar(std::unique_ptr<UdfTemplateGraph> graph, const GTL::node& start, const UdfHostIds& ids);

  /// The whole template and where it starts; null for a grammar that matches nothing.
  const UdfTemplateGraph* Template() const { return m_template; }
  const GTL::node& Start() const { return m_start; }
  /// As they are now: a host may number faces at any time.
  UdfHostIds Ids() const;

 protected:
  int Accept() const override { return Current().source != FirstSymbol(); }

 private:
  void Build(std::unique_ptr<UdfTemplateGraph> graph, const GTL::node& start);

  const UdfTemplateGraph* m_template = nullptr;
  GTL::node m_start;
  const UdfFacesetTemplateData* m_data = nullptr;
  UdfHostIds m_savedIds;  // of a template without data
};

/// Null when there is no feature face.
GTL::node ChooseStartNode(UdfTemplateGraph& graph);
