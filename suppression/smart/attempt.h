#pragma once

#include "suppression/smart/run.h"

/// One way of closing a hole. Unless it is kept, the body and the list of created faces
/// become what they were, so that the next way starts from a sound hole.
class FRAttempt {
 public:
  explicit FRAttempt(FRSmartRun& run) : m_run(run), m_createdFaces(run.createdFaces) { m_undo.SetMark(run.body); }
  ~FRAttempt() {
    if (!m_kept) {
      m_undo.Rollback(m_run.body);
      m_run.createdFaces = m_createdFaces;
    }
    m_undo.DeleteMark(m_run.body);
  }
  FRAttempt(const FRAttempt&) = delete;
  FRAttempt& operator=(const FRAttempt&) = delete;
  int Keep() {
    m_kept = true;
    return 1;
  }

 private:
  FRSmartRun& m_run;
  const AFREntList<FRFACE> m_createdFaces;
  MilRollback m_undo;
  bool m_kept = false;
};
