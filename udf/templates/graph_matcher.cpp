/*
 * Decides for the GTL matcher whether a face or contact of the template may lie on one of the
 * part's. Attributes are judged for the pair alone, relations against the elements placed so far.
 */
#include "udf/templates/graph_matcher.h"

namespace {

const GTL::node& ElementOf(const UdfNodeRecord& record) {
  return record.Node;
}
const GTL::edge& ElementOf(const UdfArcRecord& record) {
  return record.Edge;
}

/// Relations to elements without an image wait until these have one.
template <class Record>
bool MatchRelations(const Record& pattern, const Record& element, const UdfPartGraph& part, const GTL::bimatch& match) {
  for (const auto& relation : pattern.Relations) {
    // A relation is stored with both of its elements, so the pattern may be either parent. The
    // part's elements are passed to Match in the same order as the template's.
    const bool isFirst = relation.Parent1 == &pattern;
    const auto& other = ElementOf(isFirst ? *relation.Parent2 : *relation.Parent1);
    // Nothing is lost by waiting: the relation is checked when the second of its two elements is
    // placed.
    if (!match.marked(other)) continue;
    const Record& image = part.Record(match.image(other));
    if (!(isFirst ? relation.Match(element, image) : relation.Match(image, element))) return false;
  }
  return true;
}

}  // namespace

int UdfGraphMatcher::node_compatible(const GTL::node& node, const GTL::node& image, GTL::bimatch* match) {
  const UdfNodeRecord &pattern = m_template.Record(node), &element = m_part.Record(image);
  return MatchAttributes(pattern, element) && (!match || MatchRelations(pattern, element, m_part, *match));
}

int UdfGraphMatcher::arc_compatible(const GTL::edge& arc, const GTL::edge& image, GTL::bimatch* match) {
  const UdfArcRecord &pattern = m_template.Record(arc), &element = m_part.Record(image);
  return MatchAttributes(pattern, element) && (!match || MatchRelations(pattern, element, m_part, *match));
}

int UdfGraphMatcher::node_marked_handler(const GTL::node& node, const GTL::node& image) {
  // Base faces may lie on marked faces, so neighbouring features can share them.
  return m_template.FeatureFlag(node) && m_part.IsNodeMarked(image);
}
