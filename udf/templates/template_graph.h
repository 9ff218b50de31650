#pragma once

#include "udf/faces/face_graph.h"

/// The graph of a template: feature faces, which make up the feature, and base faces, on which it
/// stands. It carries what the faces of a part are compared with.
class UdfTemplateGraph : public UdfFaceGraph {
 public:
  UdfTemplateGraph(const MODENT_LIST& featureFaces, const MODENT_LIST& baseFaces);
  /// One feature face of another template alone, compared as there.
  UdfTemplateGraph(const UdfTemplateGraph& whole, const GTL::node& face);

  /// Without faces yet, to be filled from saved text.
  explicit UdfTemplateGraph(int numFeatureFaces) : UdfFaceGraph(MODENT_LIST()), m_numFeatureFaces(numFeatureFaces) {}
  using UdfFaceGraph::AddArc;
  using UdfFaceGraph::AddFace;
  using UdfFaceGraph::Editable;

  int FeatureFlag(const GTL::node& n) const { return n.id() >= 0 && n.id() < m_numFeatureFaces; }
  std::list<GTL::node> GetFeatureNodes() const { return NodesWithFlag(1); }
  std::list<GTL::node> GetBaseNodes() const { return NodesWithFlag(0); }

  /// Sets how the objects of a group compare; a negative tolerance leaves theirs alone.
  void RelaxKinds(UdfKindGroup group, int level, double tolerance);

  /// For a walk that must stay inside the feature.
  void HideBaseFaces();
  void RestoreHidden();

  /// The nodes in the order in which they can be matched, each next to an earlier one. From a
  /// feature face that is the feature first, then all base faces.
  std::list<GTL::node> OrderFromStartNode(const GTL::node& start);

 private:
  std::list<GTL::node> NodesWithFlag(int flag) const;
  /// Gives every node and arc the objects of the registered kinds.
  void AttachAttributes();
  void AttachRelations();
  void PruneBaseArcs();
  bool TouchesFeature(const MOD_EDGE& edge) const;

  int m_numFeatureFaces;  // their nodes come first
  std::list<GTL::node> m_hiddenNodes;
  std::list<GTL::edge> m_hiddenArcs;
};
