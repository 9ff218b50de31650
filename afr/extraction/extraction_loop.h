#pragma once

#include "afr/extraction/failed_attempts.h"

/// Runs the extractors over a body, in passes that let more and more faces count as clues.
class ExtractionLoop {
 public:
  ExtractionLoop(AFR_BODY& body, AFR_Lin_List& features, Searches searches = Searches::all);
  virtual ~ExtractionLoop() = default;

  int Run();

 protected:
  virtual FaceList FacesToStartFrom() const { return m_body.get_face_data(); }
  virtual bool IsWanted(AFR_FACE*) const { return true; }
  /// Whether nothing is left to look for after a feature came off.
  virtual bool IsDone() const { return false; }
  virtual bool AskHost(AFR_FACE* face) const;
  /// Whether the feature counts, and whether that is all: it gets no solid then.
  virtual Extraction Judge(ATOMIC_FORM_FEATURE&, bool& isSettled) const;

  int NumPasses() const { return afr_controls::m_bAllowAdvanceRecognitionPhase ? 3 : 2; }
  const std::vector<FEA_EXTRACTOR>& Chain() const { return m_chain; }
  /// Looks for a feature with an extractor, and then with those before it.
  void Extract(AFR_FACE* face, std::size_t extractor);
  FaceList Collect(const FaceList& faces, std::size_t extractor) const;
  int NumFound() const { return m_features.num_entry(); }
  bool MayGoOn() const { return !m_isStopped; }

 private:
  void RunExtractor(std::size_t extractor);
  void GoOverFaces(std::size_t extractor);
  void LookAtChangedFaces(std::size_t lastExtractor);
  void TryExtractors(AFR_FACE* face, std::size_t extractor);
  bool IsStuck();
  bool HasGrownWild() const;
  Extraction Confirm(Candidate candidate, AFR_FACE* seed, std::size_t extractor);
  bool TakeOff(FEATURE_CANDIDATE& candidate, const ATOMIC_FORM_FEATURE& feature, AFR_FACE* seed, std::size_t extractor);
  void Accept(std::unique_ptr<ATOMIC_FORM_FEATURE> feature);

  AFR_BODY& m_body;
  AFR_Lin_List& m_features;
  const std::vector<FEA_EXTRACTOR> m_chain;
  const int m_mostFaces;
  bool m_isStopped = false;
  int m_numSeen = 0;  // features found when the extractors last started over
  int m_numFaces = 0;
  int m_numRepeats = 0;
  FailedAttempts m_failed;
};
