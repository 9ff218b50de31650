#pragma once

#include <memory>
#include <vector>

#include "fr/modeler.h"

/// A change of a body that is looked at, taken back, and perhaps made after all, without being worked out again. The
/// body is what it was at the end, unless the change is kept.
class TrialEdit {
 public:
  explicit TrialEdit(const MOD_BODY& body);
  ~TrialEdit();
  TrialEdit(const TrialEdit&) = delete;
  TrialEdit& operator=(const TrialEdit&) = delete;

  /// The faces that the change gave another surface or outline.
  std::vector<MDLFace*> Changed() const;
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
