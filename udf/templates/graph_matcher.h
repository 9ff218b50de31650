#pragma once

#include "fr/udf/matcher.h"
#include "udf/templates/template_graph.h"

/// Finds a template's graph in a part's: faces and contacts must fit what the template knows of
/// its own, and stand to each other as there.
class UdfGraphMatcher : public GTL::matcher {
 public:
  UdfGraphMatcher(GTL::bimatch* match, const UdfTemplateGraph& pattern, const UdfPartGraph& part)
      : matcher(match), m_template(pattern), m_part(part) {}

  int node_compatible(const GTL::node& node, const GTL::node& image, GTL::bimatch* match) override;
  int arc_compatible(const GTL::edge& arc, const GTL::edge& image, GTL::bimatch* match) override;
  /// A face is a feature face only once.
  int node_marked_handler(const GTL::node& node, const GTL::node& image) override;

 private:
  const UdfTemplateGraph& m_template;
  const UdfPartGraph& m_part;
};

/// Whether the part's element has what the template's asks for, apart from relations.
template <class Record>
bool MatchAttributes(const Record& pattern, const Record& element) {
  for (const auto& attribute : pattern.Attributes) {
    if (!attribute.Match(element)) return false;
  }
  return true;
}
