#pragma once

#include "suppression/smart/run.h"
#include "suppression/undo_mark.h"

/// One way of closing a hole. Unless it is kept, the next one starts from a sound hole: body
/// and list of created faces become what they were.
class FRAttempt {
 public:
  explicit FRAttempt(FRSmartRun& run) : m_run(run), m_createdFaces(run.createdFaces), m_undo(run.body) {}
  ~FRAttempt() {
    if (!m_kept) m_run.createdFaces = m_createdFaces;
  }
  FRAttempt(const FRAttempt&) = delete;
  FRAttempt& operator=(const FRAttempt&) = delete;
  int Keep() {
    m_kept = true;
    return m_undo.Keep();
  }

 private:
  FRSmartRun& m_run;
  const AFREntList<FRFACE> m_createdFaces;
  FRUndoMark m_undo;
  bool m_kept = false;
};
