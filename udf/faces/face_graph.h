#pragma once

#include <deque>

#include "fr/udf/graph.h"
#include "udf/faces/face_data.h"
#include "udf/faces/kinds.h"

struct UdfNodeRecord {
  GTL::node Node;
  UdfFace Face;
  std::vector<UdfAttribKind<UdfNodeRecord>> Attributes;
  std::vector<UdfRelationKind<UdfNodeRecord>> Relations;  // each also stands at the other node
};

struct UdfArcRecord {
  GTL::edge Edge;
  UdfArc Arc;
  std::vector<UdfAttribKind<UdfArcRecord>> Attributes;
  std::vector<UdfRelationKind<UdfArcRecord>> Relations;
};

/// Faces and their contacts: a node for each face, an edge (called arc) for each run of edges that
/// two faces share, and for faces that meet diagonally at a corner of four edges.
class UdfFaceGraph : public GTL::graph {
 public:
  /// The faces must belong to one body. One that is listed twice gets two nodes, the second
  /// without arcs.
  explicit UdfFaceGraph(const MODENT_LIST& faces);

  const UdfNodeRecord& Record(const GTL::node& n) const { return m_nodes[static_cast<std::size_t>(n.id())]; }
  const UdfArcRecord& Record(const GTL::edge& e) const { return m_arcs[static_cast<std::size_t>(e.id())]; }
  const MOD_FACE& Face(const GTL::node& n) const { return Record(n).Face.Face; }

  /// Sets how the objects of a group compare; a negative tolerance leaves theirs alone.
  void RelaxKinds(UdfKindGroup group, int level, double tolerance);

 protected:
  /// Gives every node and arc the objects of the registered kinds.
  void AttachAttributes();
  void AttachRelations();
  UdfNodeRecord& AddFace(const UdfFace& face);
  UdfArcRecord& AddArc(const GTL::node& a, const GTL::node& b, const UdfArc& arc);
  UdfNodeRecord& Editable(const GTL::node& n) { return m_nodes[static_cast<std::size_t>(n.id())]; }
  UdfArcRecord& Editable(const GTL::edge& e) { return m_arcs[static_cast<std::size_t>(e.id())]; }

 private:
  void AddEdgeArc(const MOD_EDGE& edge);
  void AddVertexArc(const MOD_VERTEX& vertex);
  UdfArcRecord& AddContact(const MOD_COEDGE& coedge, int first, int second);

  // By id. Objects of the kinds point to them.
  std::deque<UdfNodeRecord> m_nodes;
  std::deque<UdfArcRecord> m_arcs;
};

/// The graph of a whole part, which remembers the faces that belong to a feature already.
class UdfPartGraph : public UdfFaceGraph {
 public:
  explicit UdfPartGraph(const MOD_BODY& body);

  int IsNodeMarked(const GTL::node& n) const { return m_marks.get(n); }
  void MarkNodes(const FRStlList<GTL::node>& nodes);
  void ClearMarks() { m_marks = {}; }

  /// Only features with one of these faces are wanted; without any, all are.
  void SetFocus(const AFREntList<FRFACE>& faces) { m_focus = faces; }
  bool IsWanted(const FRStlList<GTL::node>& feature_nodes) const;

 private:
  GTL::node_map<int> m_marks;
  AFREntList<FRFACE> m_focus;
};
