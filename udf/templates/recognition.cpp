/*
 * Tries the recognizers of all templates on one part and gathers the features they find. Recognize
 * takes each node of the part's graph as a start, and marks the faces of every feature it keeps.
 * The marks stay in the graph that all templates share, so a template early in the list takes its
 * faces before later ones.
 */
#include "udf/templates/recognition.h"

#include "udf/faces/face_graph.h"

// ---- part

UdfPart::UdfPart() = default;
UdfPart::~UdfPart() = default;

UdfPart::UdfPart(const FRBODY& body) : m_body(body) {
  UpdatePartGraph();
}

void UdfPart::UpdatePartGraph() {
  // Nodes and edges obtained from the former graph mustn't be used with the new one.
  m_graph = std::make_unique<UdfPartGraph>(m_body);
}

int UdfPart::size() const {
  return m_graph ? m_graph->number_of_nodes() : 0;
}

void UdfPart::GetPartFaces(const FRStlList<GTL::node>& nodes, AFREntList<FRFACE>& faces) const {
  if (!m_graph) return;
  for (const GTL::node& n : nodes) faces.Append(m_graph->Face(n));
}

void UdfPart::GetPartEdges(const FRStlList<GTL::edge>& edges, AFREntList<FREDGE>& out) const {
  if (!m_graph) return;
  for (const GTL::edge& e : edges) out.Append(m_graph->Record(e).Arc.First.Coedge.edge());
}

// ---- recognition

UdfRecognizerBase::~UdfRecognizerBase() = default;

FROutcome UdfRecognizerBase::Recognize(UdfPart* part, AFRList<UdfFeatureBase*>& features) {
  if (!part || !part->graph()) return {};
  char noText[] = "";
  for (const GTL::node& start : part->graph()->nodes()) {
    // The application can stop the search here by answering zero; features found so far stay in
    // the list.
    if (!afr_notify_application(FRMsg::UDF_CALLBACK, noText)) return {};
    UdfRecognitionResult result;
    if (!RecognizeOne(part, start, &result)) continue;
    // The feature was created by RecognizeOne and belongs to nobody yet, so it is deleted here.
    // Its faces stay unmarked and open to other matches.
    if (!part->graph()->IsWanted(result.featureNodes)) {
      delete result.feature;
      continue;
    }
    features.Append(result.feature);
    // Without the marks, another start on the same faces could find this feature again.
    part->graph()->MarkNodes(result.featureNodes);
    afr_notify_application(FRMsg::UDF_POST_ONE_RECOGNITION, result.feature);
  }
  return {};
}

void RunUdfRecognition(UdfPart& part, const AFRList<UdfTemplateBase*>& templates, AFRList<UdfFeatureBase*>& features) {
  for (UdfTemplateBase* const tmpl : templates) {
    if (tmpl && tmpl->GetRecognizer()) tmpl->GetRecognizer()->Recognize(&part, features);
  }
  afr_notify_application(FRMsg::UDF_POST_RECOGNITION);
}
