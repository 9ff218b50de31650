#pragma once

#include "fr/udf/recognition.h"
#include "udf/templates/faceset_grammar.h"

/// Finds the features of a faceset template. What it looks for is settled at its first use.
class UdfFacesetRecognizer : public UdfRecognizerBase {
 public:
  explicit UdfFacesetRecognizer(UdfFacesetTemplate* owner, std::unique_ptr<UdfFacesetGrammar> grammar = nullptr)
      : UdfRecognizerBase(owner), m_grammar(std::move(grammar)) {}

  int RecognizeOne(UdfPart* part, const GTL::node& start, UdfRecognitionResult* result) override;
  void save(FILE* stream) override;
  /// Reads on behind the end of the recognizer's text. Text tells of a grammar, but not which: one
  /// that matches nothing takes its place, unless there is one.
  void restore(FILE* stream) override;

  UdfFacesetGrammar& Grammar();

 private:
  UdfEntityMap* MakeMap(const UdfPartGraph& part) const;

  std::unique_ptr<UdfFacesetGrammar> m_grammar;
};
