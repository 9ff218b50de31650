#pragma once

#include "fr/udf/template.h"
#include "udf/grammar.h"

/// Recognises a set of faces: starts from the face that stands out most, and replaces it by the
/// whole template at once.
class UdfFacesetGrammar : public UdfGrammar {
 public:
  /// Matches nothing.
  UdfFacesetGrammar() = default;
  /// Tells the data which face it starts from.
  explicit UdfFacesetGrammar(UdfFacesetTemplateData& data);

  /// The numbers by which the host knows the template's faces and edges.
  const GTL::node_map<long>& FaceIds() const { return m_face_ids; }
  const GTL::edge_map<long>& EdgeIds() const { return m_edge_ids; }

 protected:
  int Accept() const override { return Current().source != FirstSymbol(); }

 private:
  void Build(std::unique_ptr<UdfTemplateGraph> graph, const GTL::node& start);

  GTL::node_map<long> m_face_ids;
  GTL::edge_map<long> m_edge_ids;
};

/// Null when there is no feature face.
GTL::node ChooseStartNode(UdfTemplateGraph& graph);
