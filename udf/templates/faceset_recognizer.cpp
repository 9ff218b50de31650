/*
 * Recognises one faceset template at a given start node and wraps the faces found in a new
 * feature. The grammar is made at the first call of Grammar and kept from then on. RecognizeOne
 * lays it on the start, lets it grow to the whole template and reads feature and base faces from
 * the resulting match, while MakeMap carries the host's numbers over to the part's faces and
 * edges.
 */
#include "udf/templates/faceset_recognizer.h"

#include <cstring>

namespace {

AFREntList<FRFACE> FacesOf(const UdfPartGraph& part, const FRStlList<GTL::node>& nodes) {
  AFREntList<FRFACE> faces;
  for (const GTL::node& n : nodes) faces.Append(part.Face(n));
  return faces;
}

/// Nodes that the match didn't reach have none.
FRStlList<GTL::node> ImagesOf(const std::list<GTL::node>& nodes, const UdfGraphMap& match) {
  FRStlList<GTL::node> images;
  for (const GTL::node& n : nodes) {
    if (match.nodes.get(n).id() >= 0) images.push_back(match.nodes.get(n));
  }
  return images;
}

}  // namespace

UdfFacesetGrammar& UdfFacesetRecognizer::Grammar() {
  if (!m_grammar) {
    UdfFacesetTemplateData* const data = static_cast<UdfFacesetTemplate*>(m_template)->data();
    m_grammar = data ? std::make_unique<UdfFacesetGrammar>(*data) : std::make_unique<UdfFacesetGrammar>();
  }
  return *m_grammar;
}

int UdfFacesetRecognizer::RecognizeOne(UdfPart* part, const GTL::node& start, UdfRecognitionResult* result) {
  if (!result || !part || !part->graph()) return 0;
  UdfPartGraph& graph = *part->graph();
  // Match only lays the start face; the other faces are found by VerifyMatch. Current describes a
  // whole feature only after both have succeeded.
  if (!Grammar().Match(graph, start) || !Grammar().VerifyMatch()) return 0;

  const UdfGraphMap& match = Grammar().Current();
  result->featureNodes = ImagesOf(match.source->graph->GetFeatureNodes(), match);
  result->baseNodes = ImagesOf(match.source->graph->GetBaseNodes(), match);
  // The feature and its map are new objects handed on as plain pointers; the caller of
  // RecognizeOne decides whether the feature is kept or deleted.
  result->feature =
      new UdfFacesetFeature(static_cast<UdfFacesetTemplate*>(m_template), FacesOf(graph, result->featureNodes),
                            FacesOf(graph, result->baseNodes), MakeMap(graph));
  return 1;
}

/// The host's numbers, on what stands for the template's faces and edges here.
UdfEntityMap* UdfFacesetRecognizer::MakeMap(const UdfPartGraph& part) const {
  // Uses the grammar directly, as a const method can't create it. RecognizeOne has called
  // Grammar() before.
  const UdfGraphMap& match = m_grammar->Current();
  const UdfHostIds ids = m_grammar->Ids();
  auto map = std::make_unique<UdfEntityMap>();
  for (const GTL::node& n : match.source->graph->nodes()) {
    const GTL::node image = match.nodes.get(n);
    if (image.id() >= 0) map->MakePair(ids.faces.get(n), part.Face(image));
  }
  for (const GTL::edge& e : match.source->graph->edges()) {
    const GTL::edge image = match.arcs.get(e);
    if (image.id() >= 0) map->MakePair(ids.edges.get(e), part.Record(image).Arc.First.Coedge.edge());
  }
  return map.release();
}

void UdfFacesetRecognizer::save(FILE* stream) {
  // Makes the grammar if there is none yet, which also tells the template's data its clue face.
  // The text written below is the same for every grammar.
  Grammar();
  std::fputs("<feature_grammar>\n</feature_grammar>\n", stream);
}

void UdfFacesetRecognizer::restore(FILE* stream) {
  char token[32];
  // Reads at most 31 characters, which leaves room for the terminator in the 32 of the token. The
  // end of the stream ends the loop as well.
  while (std::fscanf(stream, "%31s", token) == 1) {
    if (std::strcmp(token, "</feature_recognizer>") == 0) return;
    if (std::strcmp(token, "<feature_grammar>") == 0 && !m_grammar) m_grammar = std::make_unique<UdfFacesetGrammar>();
  }
}
