/*
 * Builds and tears down templates and saves grammar templates as the tagged text that ReadTemplate
 * takes back.
 */
#include "fr/udf/recognition.h"
#include "fr/udf/template.h"
#include "udf/templates/faceset_recognizer.h"

// Takes ownership of both pointers, so the caller must not delete them.
UdfTemplateBase::UdfTemplateBase(UdfTemplateDataBase* data, UdfRecognizerBase* recognizer)
    : m_data(data), m_recognizer(recognizer) {}
UdfTemplateBase::~UdfTemplateBase() = default;

UdfFacesetTemplate::UdfFacesetTemplate(const UdfFacesetTemplateData& data) {
  // The template works on a copy, which its destructor gives up through DeleteData.
  m_data.reset(data.CopyData());
  m_recognizer = std::make_shared<UdfFacesetRecognizer>(this);
}
UdfFacesetTemplate::~UdfFacesetTemplate() {
  if (data()) data()->DeleteData();
}

void UdfGrammarTemplateData::save(FILE* stream) {
  if (stream) std::fprintf(stream, "<feature_name>%s</feature_name>\n", GetFeatureName() ? GetFeatureName() : "");
}

void UdfGrammarTemplate::save(FILE* stream) {
  if (!stream) return;
  std::fputs("<grammar_feature>\n<feature_data>\n", stream);
  // Without data a name line is still written, because ReadData expects one.
  m_data ? m_data->save(stream) : UdfGrammarTemplateData().save(stream);
  std::fputs("</feature_data>\n<feature_recognizer>\n", stream);
  if (m_recognizer) m_recognizer->save(stream);
  std::fputs("</feature_recognizer>\n</grammar_feature>\n", stream);
}
