#include "udf/templates/template_graph.h"

#include <algorithm>

namespace {

MODENT_LIST Joined(MODENT_LIST first, const MODENT_LIST& second) {
  first.push(second);
  return first;
}

}  // namespace

UdfTemplateGraph::UdfTemplateGraph(const MODENT_LIST& feature_faces, const MODENT_LIST& base_faces)
    : UdfFaceGraph(Joined(feature_faces, base_faces)), m_num_feature_faces(feature_faces.num_ents()) {
  PruneBaseArcs();
  AttachAttributes();
  AttachRelations();
  // A base face may look like anything, as long as it stands right.
  for (const GTL::node& n : GetBaseNodes()) Editable(n).Attributes.clear();
}

UdfTemplateGraph::UdfTemplateGraph(const UdfTemplateGraph& whole, const GTL::node& face)
    : UdfFaceGraph(MODENT_LIST()), m_num_feature_faces(1) {
  UdfNodeRecord& record = AddFace(whole.Record(face).Face);
  record.Attributes = whole.Record(face).Attributes;
  for (auto& attribute : record.Attributes) {
    attribute.SetTolerance(0.0);
    attribute.SetLevel(1);
  }
}

std::list<GTL::node> UdfTemplateGraph::NodesWithFlag(int flag) const {
  std::list<GTL::node> found;
  for (const GTL::node& n : nodes()) {
    if (FeatureFlag(n) == flag) found.push_back(n);
  }
  return found;
}

/// Base faces also meet far from the feature, where another part may go on differently.
void UdfTemplateGraph::PruneBaseArcs() {
  std::list<GTL::edge> pruned;
  for (const GTL::edge& e : edges()) {
    if (FeatureFlag(e.source()) || FeatureFlag(e.target())) continue;
    if (!TouchesFeature(Record(e).Arc.First.Coedge.edge())) pruned.push_back(e);
  }
  for (const GTL::edge& e : pruned) del_edge(e);
}

bool UdfTemplateGraph::TouchesFeature(const MOD_EDGE& edge) const {
  if (edge.start_vertex() == edge.end_vertex()) return false;
  MODENT_LIST faces;
  edge.start_vertex().all_faces(faces);
  edge.end_vertex().all_faces(faces);
  const auto is_feature_face = [&](const GTL::node& n) { return FeatureFlag(n) && faces.find(Face(n)); };
  return std::any_of(nodes_begin(), nodes_end(), is_feature_face);
}

void UdfTemplateGraph::HideBaseFaces() {
  for (const GTL::node& n : GetBaseNodes()) {
    m_hidden_nodes.push_back(n);
    m_hidden_arcs.splice(m_hidden_arcs.end(), hide_node(n));
  }
}

void UdfTemplateGraph::RestoreHidden() {
  for (const GTL::node& n : m_hidden_nodes) restore_node(n);
  for (const GTL::edge& e : m_hidden_arcs) restore_edge(e);
  m_hidden_nodes.clear();
  m_hidden_arcs.clear();
}

std::list<GTL::node> UdfTemplateGraph::OrderFromStartNode(const GTL::node& start) {
  const bool is_inside = FeatureFlag(start);
  if (is_inside) HideBaseFaces();
  GTL::bfs search;
  search.start_node(start);
  search.run(*this);
  std::list<GTL::node> order(search.begin(), search.end());
  if (is_inside) {
    RestoreHidden();
    order.splice(order.end(), GetBaseNodes());
  }
  return order;
}
