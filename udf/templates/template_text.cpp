/*
 * Writes a faceset template as tagged text and builds templates from such text. The writer puts
 * down faces, contacts, relations between faces and then relations between contacts. The reader
 * takes them in that same order, because contacts and relations name their elements by numbers
 * that must already be known. What is read goes into a new graph, then a grammar, then a template.
 * A reader that has failed gives null answers from then on, so the functions test its state where
 * they loop, index or hand over a result.
 */
#include "udf/templates/template_text.h"

#include <climits>
#include <unordered_map>

#include "udf/faces/kind_registry.h"
#include "udf/templates/faceset_recognizer.h"
#include "udf/templates/text_reader.h"

namespace {

// ---- writing

template <class Record>
void WriteAttributes(const Record& record, FILE* stream) {
  std::fprintf(stream, "<attributes>%zu</attributes>\n", record.Attributes.size());
  for (const auto& attribute : record.Attributes) attribute.Save(stream);
}

/// Each relation stands at both of its elements, and is written at the first.
template <class Element>
void WriteRelations(const UdfTemplateGraph& graph, const std::list<Element>& elements, FILE* stream) {
  // The count stands before the relations in the text, so the same walk runs twice: once to count,
  // once to write.
  int count = 0;
  const auto forEach = [&](const auto& work) {
    for (const Element& element : elements) {
      const auto& record = graph.Record(element);
      for (const auto& relation : record.Relations) {
        // Tells the two copies apart by address: when Parent1 is face 2 and Parent2 is face 5, the
        // copy met at face 5 is passed over.
        if (relation.Parent1 == &record) work(relation);
      }
    }
  };
  forEach([&](const auto&) { ++count; });
  std::fprintf(stream, "<relations>%d</relations>\n", count);
  forEach([&](const auto& relation) { relation.Save(stream); });
}

void WriteGrammar(const UdfFacesetGrammar& grammar, FILE* stream) {
  const UdfTemplateGraph& graph = *grammar.Template();
  const UdfHostIds ids = grammar.Ids();
  std::fprintf(stream, "<faces>%d</faces>\n", graph.number_of_nodes());
  std::fprintf(stream, "<feature_faces>%zu</feature_faces>\n", graph.GetFeatureNodes().size());
  // Start and contacts name faces by node id, and the reader takes these ids as positions in the
  // list of faces. So the ids must run 0, 1, 2 and on in the order of nodes(), feature faces
  // first.
  std::fprintf(stream, "<start>%d</start>\n", grammar.Start().id());
  for (const GTL::node& n : graph.nodes()) {
    std::fprintf(stream, "<face>%ld</face>\n", ids.faces.get(n));
    WriteAttributes(graph.Record(n), stream);
  }
  std::fprintf(stream, "<contacts>%zu</contacts>\n", graph.edges().size());
  for (const GTL::edge& e : graph.edges()) {
    std::fprintf(stream, "<contact>%d %d %d %ld</contact>\n", e.id(), e.source().id(), e.target().id(),
                 ids.edges.get(e));
    WriteAttributes(graph.Record(e), stream);
  }
  WriteRelations(graph, graph.nodes(), stream);
  WriteRelations(graph, graph.edges(), stream);
}

// ---- reading

/// Opens an element of a kind; null when there is no such kind.
template <class Definition>
const Definition* ReadKind(UdfTextReader& text, const char* tag, const std::vector<Definition>& kinds) {
  text.Expect(std::string("<") + tag + " id=\"");
  const long id = text.Whole(1, INT_MAX);
  for (const Definition& kind : kinds) {
    // Once the text has failed no kind passes here, and the null result ends the caller's loop.
    if (!text.IsGood() || kind.id != id || !kind.name) continue;
    // A wrong name fails the reader but still returns the kind; the numbers read after it are then
    // zeros.
    text.Expect(std::string("\" name=\"") + kind.name + "\">");
    return &kind;
  }
  text.Fail();
  return nullptr;
}

template <class Kind>
void ReadComparison(UdfTextReader& text, Kind& kind) {
  kind.Value = text.Number("Value");
  kind.Level = static_cast<int>(text.Whole("Level", INT_MIN, INT_MAX));
  kind.Tol = text.Number("Tol");
}

template <class Record>
void ReadAttributes(UdfTextReader& text, const std::vector<UdfAttribDefinition<Record>>& kinds, Record& record) {
  // A count above the number of kinds fails, and a failed count reads as 0, so the loop doesn't
  // start.
  const long count = text.Whole("attributes", 0, static_cast<long>(kinds.size()));
  for (long i = 0; i < count; ++i) {
    const auto* const definition = ReadKind(text, "attribute", kinds);
    if (!definition) return;
    UdfAttribKind<Record> kind(*definition);
    // The limits stand before the value, and just for kinds with the angle rule.
    if (definition->rule == UdfRule::angle) {
      kind.high = text.Number("high");
      kind.low = text.Number("low");
    }
    ReadComparison(text, kind);
    text.Expect("</attribute>");
    // The attribute keeps the address of its record, so the graph must not move its records as it
    // grows.
    kind.Element = &record;
    record.Attributes.push_back(kind);
  }
}

/// `element` finds a record by its number in the text, null when there is none.
template <class Record, class FindElement>
void ReadRelations(UdfTextReader& text, const std::vector<UdfRelationDefinition<Record>>& kinds,
                   const FindElement& element) {
  // The text may claim up to INT_MAX relations, so the loop also stops at the first failure.
  for (long left = text.Whole("relations", 0, INT_MAX); left > 0 && text.IsGood(); --left) {
    const auto* const definition = ReadKind(text, "relation", kinds);
    if (!definition) return;
    Record* const a = element(text.Whole("Parent1", 0, INT_MAX));
    Record* const b = element(text.Whole("Parent2", 0, INT_MAX));
    UdfRelationKind<Record> kind(*definition);
    ReadComparison(text, kind);
    text.Expect("</relation>");
    // An unknown element, or a relation of an element with itself, fails the text.
    if (!a || !b || a == b) return text.Fail();
    kind.Parent1 = a;
    kind.Parent2 = b;
    // Both elements get a copy with the same Parent1, by which the writer later picks one of the
    // two.
    a->Relations.push_back(kind);
    b->Relations.push_back(kind);
  }
}

/// In the order of the text, by which contacts and relations name them.
std::vector<GTL::node> ReadFaces(UdfTextReader& text, long count, UdfTemplateGraph& graph, UdfHostIds& ids) {
  std::vector<GTL::node> faces;
  for (long i = 0; i < count && text.IsGood(); ++i) {
    const long id = text.Whole("face", LONG_MIN, LONG_MAX);
    UdfNodeRecord& record = graph.AddFace({});
    faces.push_back(record.Node);
    ids.faces[record.Node] = id;
    ReadAttributes(text, UdfNodeAttributes(), record);
  }
  return faces;
}

/// By their numbers in the text.
std::unordered_map<long, GTL::edge> ReadContacts(UdfTextReader& text, const std::vector<GTL::node>& faces,
                                                 UdfTemplateGraph& graph, UdfHostIds& ids) {
  const long last = static_cast<long>(faces.size()) - 1;
  std::unordered_map<long, GTL::edge> contacts;
  for (long left = text.Whole("contacts", 0, INT_MAX); left > 0 && text.IsGood(); --left) {
    text.Expect("<contact>");
    const long number = text.Whole(0, INT_MAX);
    const long source = text.Whole(0, last), target = text.Whole(0, last);
    const long id = text.Whole(LONG_MIN, LONG_MAX);
    text.Expect("</contact>");
    // A failed number reads as 0, so without this stop a broken contact would still become an arc,
    // joined to the first face.
    if (!text.IsGood()) break;
    UdfArcRecord& record =
        graph.AddArc(faces[static_cast<std::size_t>(source)], faces[static_cast<std::size_t>(target)], {});
    // Relations look contacts up by number, so a number given twice fails the text.
    if (!contacts.emplace(number, record.Edge).second) text.Fail();
    ids.edges[record.Edge] = id;
    ReadAttributes(text, UdfArcAttributes(), record);
  }
  return contacts;
}

std::unique_ptr<UdfFacesetGrammar> ReadGrammar(UdfTextReader& text) {
  // Each range rests on the number read before: with 5 faces, 2 of them feature faces, start may
  // be 0 or 1.
  const long numFaces = text.Whole("faces", 1, INT_MAX);
  const long numFeatureFaces = text.Whole("feature_faces", 1, numFaces);
  const long start = text.Whole("start", 0, numFeatureFaces - 1);
  auto graph = std::make_unique<UdfTemplateGraph>(static_cast<int>(numFeatureFaces));
  UdfHostIds ids;
  const std::vector<GTL::node> faces = ReadFaces(text, numFaces, *graph, ids);
  const std::unordered_map<long, GTL::edge> contacts = ReadContacts(text, faces, *graph, ids);

  ReadRelations(text, UdfNodeRelations(), [&](long i) {
    // A failed number reads as 0 and would name the first face, and after a failure there may be
    // fewer faces than numFaces. Hence the look at the reader before indexing.
    return i < numFaces && text.IsGood() ? &graph->Editable(faces[static_cast<std::size_t>(i)]) : nullptr;
  });
  ReadRelations(text, UdfArcRelations(), [&](long i) {
    const auto found = contacts.find(i);
    return found != contacts.end() ? &graph->Editable(found->second) : nullptr;
  });
  // Must come before the start face is looked up, as a text that failed early leaves the list of
  // faces short or empty.
  if (!text.IsGood()) return nullptr;
  return std::make_unique<UdfFacesetGrammar>(std::move(graph), faces[static_cast<std::size_t>(start)], ids);
}

/// A template that knows no body.
class UdfRestoredTemplate : public UdfFacesetTemplate {
 public:
  // Counts the feature faces in the initialiser, while the grammar is still at hand; the body
  // moves it into the recognizer.
  UdfRestoredTemplate(const std::string& name, std::unique_ptr<UdfFacesetGrammar> grammar)
      : m_numFeatureFaces(static_cast<int>(grammar->Template()->GetFeatureNodes().size())) {
    m_data = std::make_shared<UdfFacesetTemplateData>();
    m_data->SetFeatureName(name.c_str());
    m_recognizer = std::make_shared<UdfFacesetRecognizer>(this, std::move(grammar));
  }
  int GetNumFeatureFaces() const override { return m_numFeatureFaces; }

 private:
  int m_numFeatureFaces;
};

std::string ReadData(UdfTextReader& text) {
  text.Expect("<feature_data>");
  text.Expect("<feature_name>");
  // The mark takes in the line end, so a name may hold the closing tag inside a line. Blanks at
  // the start of a name stay, as Until skips none.
  const std::string name = text.Until("</feature_name>\n");
  text.Expect("</feature_data>");
  return name;
}

std::unique_ptr<UdfTemplateBase> ReadFacesetTemplate(UdfTextReader& text) {
  text.Expect("<faceset_feature>");
  const std::string name = ReadData(text);
  text.Expect("<feature_recognizer>");
  text.Expect("<feature_grammar>");
  std::unique_ptr<UdfFacesetGrammar> grammar = ReadGrammar(text);
  text.Expect("</feature_grammar>");
  text.Expect("</feature_recognizer>");
  text.Expect("</faceset_feature>");
  // ReadGrammar gives null only when the reader has failed, so this test covers the grammar too.
  if (!text.IsGood()) return nullptr;
  return std::make_unique<UdfRestoredTemplate>(name, std::move(grammar));
}

std::unique_ptr<UdfTemplateBase> ReadGrammarTemplate(UdfTextReader& text) {
  text.Expect("<grammar_feature>");
  const std::string name = ReadData(text);
  text.Expect("<feature_recognizer>");
  // What the recognizer wrote is passed over up to its closing tag.
  text.Until("</feature_recognizer>");
  text.Expect("</grammar_feature>");
  if (!text.IsGood()) return nullptr;
  return std::make_unique<UdfGrammarTemplate>(new UdfGrammarTemplateData(name.c_str()), nullptr);
}

/// Files that went through other systems may end their lines with CR LF: all, so that a name that
/// holds one stays as it is elsewhere.
void UseOwnLineEnds(std::string& text) {
  // The first line end decides for the whole text. The change is needed because ReadData looks for
  // a closing tag with LF directly after it.
  const std::size_t end = text.find('\n');
  if (end == std::string::npos || end == 0 || text[end - 1] != '\r') return;
  std::string own;
  // Drops the CR of a pair; its LF is copied on the next step, and a CR that stands alone stays.
  for (std::size_t i = 0; i < text.size(); ++i)
    if (text.compare(i, 2, "\r\n") != 0) own += text[i];
  text = own;
}

}  // namespace

int WriteFacesetTemplate(UdfFacesetTemplate& tmpl, FILE* stream) {
  auto* const recognizer = static_cast<UdfFacesetRecognizer*>(tmpl.GetRecognizer());
  // Tested before the first output, so a return of 0 leaves the stream as it was.
  if (!recognizer || !recognizer->Grammar().Template()) return 0;
  const char* const name = tmpl.GetFeatureName();
  std::fprintf(stream, "<faceset_feature>\n<feature_data>\n<feature_name>%s</feature_name>\n</feature_data>\n",
               name ? name : "");
  std::fputs("<feature_recognizer>\n<feature_grammar>\n", stream);
  WriteGrammar(recognizer->Grammar(), stream);
  std::fputs("</feature_grammar>\n</feature_recognizer>\n</faceset_feature>\n", stream);
  return 1;
}

std::unique_ptr<UdfTemplateBase> ReadTemplate(std::string text) {
  // Comes before the reader is made, since that keeps a reference to this string and a place in
  // it.
  UseOwnLineEnds(text);
  UdfTextReader reader(text);
  // Text that starts with neither tag goes to ReadGrammarTemplate too, which fails at its first
  // Expect and gives null.
  return reader.Sees("<faceset_feature>") ? ReadFacesetTemplate(reader) : ReadGrammarTemplate(reader);
}
