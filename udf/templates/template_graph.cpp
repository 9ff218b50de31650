/*
 * Builds the graph of a template's faces and notes on each face and contact what a part must show
 * to match it. The constructor prunes contacts, then computes attributes, then relations between
 * pairs, and at last drops the attributes of base faces. Kinds are copied from the shared registry
 * into the graph's records, so RelaxKinds changes this template alone. Base faces can be hidden
 * for a while, and HideBaseFaces has to be followed by RestoreHidden before the graph is used as a
 * whole again.
 */
#include "udf/templates/template_graph.h"

#include <algorithm>

#include "udf/faces/kind_registry.h"

namespace {

MODENT_LIST Joined(MODENT_LIST first, const MODENT_LIST& second) {
  first.push(second);
  return first;
}

template <class Record>
void Attach(const std::vector<UdfAttribKind<Record>>& kinds, Record& record) {
  // Taken by value: Compute works on a copy made for this record, and the registry's kind stays as
  // it is.
  for (UdfAttribKind<Record> kind : kinds) {
    if (kind.Compute(record)) record.Attributes.push_back(kind);
  }
}

template <class Record>
bool HasRelation(const Record& record, int kind) {
  const auto isKind = [&](const auto& relation) { return relation.GetKindId() == kind; };
  return std::any_of(record.Relations.begin(), record.Relations.end(), isKind);
}

/// Two elements that both have a relation of a kind already are tied by it to a third: parallel to
/// one face means parallel to each other.
template <class Record>
void Relate(const std::vector<UdfRelationKind<Record>>& kinds, Record& a, Record& b) {
  for (UdfRelationKind<Record> kind : kinds) {
    // Four faces that are all parallel to each other thus get three relations instead of six.
    if (HasRelation(a, kind.GetKindId()) && HasRelation(b, kind.GetKindId())) continue;
    if (!kind.Compute(a, b)) continue;
    // Both elements keep the relation, so it is found from whichever of them is matched last.
    a.Relations.push_back(kind);
    b.Relations.push_back(kind);
  }
}

template <class Kinds>
void Relax(Kinds& kinds, UdfKindGroup group, int level, double tolerance) {
  for (auto& kind : kinds) {
    if (!kind.IsInGroup(group)) continue;
    kind.SetLevel(level);
    // A negative tolerance means that only the level changes.
    if (tolerance >= 0.0) kind.SetTolerance(tolerance);
  }
}

}  // namespace

UdfTemplateGraph::UdfTemplateGraph(const MODENT_LIST& featureFaces, const MODENT_LIST& baseFaces)
    : UdfFaceGraph(Joined(featureFaces, baseFaces)), m_numFeatureFaces(featureFaces.num_ents()) {
  // Pruning comes first, because relations point to the records of their elements and none may
  // point to a deleted contact.
  PruneBaseArcs();
  AttachAttributes();
  AttachRelations();
  // A base face may look like anything, as long as it stands right.
  for (const GTL::node& n : GetBaseNodes()) Editable(n).Attributes.clear();
}

UdfTemplateGraph::UdfTemplateGraph(const UdfTemplateGraph& whole, const GTL::node& face)
    : UdfFaceGraph(MODENT_LIST()), m_numFeatureFaces(1) {
  // Takes over the attributes but no relations, as there is no second element here to relate to.
  AddFace(whole.Record(face).Face).Attributes = whole.Record(face).Attributes;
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
  // Collected first and deleted afterwards, so that the loop doesn't change the list it runs over.
  std::list<GTL::edge> pruned;
  for (const GTL::edge& e : edges()) {
    // A contact with a feature face on at least one side always stays.
    if (FeatureFlag(e.source()) || FeatureFlag(e.target())) continue;
    if (!TouchesFeature(Record(e).Arc.First.Coedge.edge())) pruned.push_back(e);
  }
  for (const GTL::edge& e : pruned) del_edge(e);
}

bool UdfTemplateGraph::TouchesFeature(const MOD_EDGE& edge) const {
  // A closed edge, which starts and ends at the same vertex, counts as not touching the feature.
  if (edge.start_vertex() == edge.end_vertex()) return false;
  MODENT_LIST faces;
  edge.start_vertex().all_faces(faces);
  edge.end_vertex().all_faces(faces);
  // Sharing a vertex is enough: a feature face that meets just one end of the edge keeps the
  // contact.
  const auto isFeatureFace = [&](const GTL::node& n) { return FeatureFlag(n) && faces.find(Face(n)); };
  return std::any_of(nodes_begin(), nodes_end(), isFeatureFace);
}

void UdfTemplateGraph::HideBaseFaces() {
  for (const GTL::node& n : GetBaseNodes()) {
    m_hiddenNodes.push_back(n);
    // Hiding a node hides its edges too and returns them. They are noted here, since restoring the
    // node alone wouldn't bring them back.
    m_hiddenArcs.splice(m_hiddenArcs.end(), hide_node(n));
  }
}

void UdfTemplateGraph::RestoreHidden() {
  // Nodes come back before edges, because an edge needs both of its ends in the graph.
  for (const GTL::node& n : m_hiddenNodes) restore_node(n);
  for (const GTL::edge& e : m_hiddenArcs) restore_edge(e);
  m_hiddenNodes.clear();
  m_hiddenArcs.clear();
}

std::list<GTL::node> UdfTemplateGraph::OrderFromStartNode(const GTL::node& start) {
  const bool isInside = FeatureFlag(start);
  // Keeps the search from a feature face from running through base faces, which are added at the
  // end instead. From a base face the search takes all nodes alike.
  if (isInside) HideBaseFaces();
  GTL::bfs search;
  search.start_node(start);
  search.run(*this);
  // Holds only what the search reached, so feature faces must be connected without the help of
  // base faces to be in it.
  std::list<GTL::node> order(search.begin(), search.end());
  if (isInside) {
    // Has to come before the base nodes are listed, since hidden nodes aren't among the graph's
    // nodes.
    RestoreHidden();
    order.splice(order.end(), GetBaseNodes());
  }
  return order;
}

void UdfTemplateGraph::AttachAttributes() {
  for (const GTL::node& n : nodes()) Attach(udf_kinds.nodeAttributes, Editable(n));
  for (const GTL::edge& e : edges()) Attach(udf_kinds.arcAttributes, Editable(e));
}

void UdfTemplateGraph::AttachRelations() {
  for (const GTL::node& a : nodes()) {
    for (const GTL::node& b : nodes()) {
      // Takes each pair once and no node with itself: four nodes make six pairs.
      if (b < a) Relate(udf_kinds.nodeRelations, Editable(a), Editable(b));
    }
  }
  for (const GTL::edge& a : edges()) {
    for (const GTL::edge& b : edges()) {
      if (b < a) Relate(udf_kinds.arcRelations, Editable(a), Editable(b));
    }
  }
}

void UdfTemplateGraph::RelaxKinds(UdfKindGroup group, int level, double tolerance) {
  // The two copies of a relation lie with its two elements, and going through all elements relaxes
  // both.
  for (const GTL::node& n : nodes()) {
    Relax(Editable(n).Attributes, group, level, tolerance);
    Relax(Editable(n).Relations, group, level, tolerance);
  }
  for (const GTL::edge& e : edges()) {
    Relax(Editable(e).Attributes, group, level, tolerance);
    Relax(Editable(e).Relations, group, level, tolerance);
  }
}
