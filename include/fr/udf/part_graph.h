#pragma once

#include "fr/modeler.h"
#include "fr/udf/graph.h"

struct UdfArc;
struct UdfArcRecord;
struct UdfFace;
struct UdfNodeRecord;

/// Faces and their contacts: a node for each face, an edge (called arc) for each run of edges that
/// two faces share, and for faces that meet diagonally at a corner of four edges.
class FR_API UdfFaceGraph : public GTL::graph {
 public:
  /// The faces must belong to one body. One that is listed twice gets two nodes, the second
  /// without arcs.
  explicit UdfFaceGraph(const MODENT_LIST& faces);
  ~UdfFaceGraph() override;

  const MOD_FACE& Face(const GTL::node& n) const;

  /// What templates compare.
  const UdfNodeRecord& Record(const GTL::node& n) const;
  const UdfArcRecord& Record(const GTL::edge& e) const;

 protected:
  UdfNodeRecord& AddFace(const UdfFace& face);
  UdfArcRecord& AddArc(const GTL::node& a, const GTL::node& b, const UdfArc& arc);
  UdfNodeRecord& Editable(const GTL::node& n);
  UdfArcRecord& Editable(const GTL::edge& e);

 private:
  struct Records;

  void AddEdgeArc(const MOD_EDGE& edge);
  void AddVertexArc(const MOD_VERTEX& vertex);
  UdfArcRecord& AddContact(const MOD_COEDGE& coedge, int first, int second);

  std::unique_ptr<Records> m_records;
};

/// The graph of a whole part, which remembers the faces that belong to a feature already.
class FR_API UdfPartGraph : public UdfFaceGraph {
 public:
  explicit UdfPartGraph(const MOD_BODY& body);

  int IsNodeMarked(const GTL::node& n) const { return m_marks.get(n); }
  void MarkNodes(const FRStlList<GTL::node>& nodes);
  void ClearMarks() { m_marks = {}; }

  /// Only features with one of these faces are wanted; without any, all are.
  void SetFocus(const AFREntList<FRFACE>& faces) { m_focus = faces; }
  bool IsWanted(const FRStlList<GTL::node>& featureNodes) const;

 private:
  GTL::node_map<int> m_marks;
  AFREntList<FRFACE> m_focus;
};
