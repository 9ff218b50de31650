#pragma once

#include <memory>
#include <vector>

#include "fr/modeler.h"

struct ChangedFaces {
  std::vector<MDLFace*> reshaped;  // on another surface or with other edges
  std::vector<MDLFace*> cleared;   // lost loops, no more
};

/// A change of a body that is looked at, taken back, and perhaps made after all, without being worked out again. The
/// body is what it was at the end, unless the change is kept.
class TrialEdit {
 public:
  explicit TrialEdit(const MOD_BODY& body);
  ~TrialEdit();
  TrialEdit(const TrialEdit&) = delete;
  TrialEdit& operator=(const TrialEdit&) = delete;

  ChangedFaces Changed() const;
  void TakeBack();
  /// Makes the change that was taken back. False when the body has changed since.
  bool Repeat();
  void Keep();

 private:
  struct Undone;
  const MOD_BODY m_body;
  int m_mark = 0;
  std::unique_ptr<Undone> m_undone;
};
