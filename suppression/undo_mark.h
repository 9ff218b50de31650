#pragma once

#include "fr/modeler.h"

/// An attempt at changing a body: unless it is kept, the body becomes what it was.
class FRUndoMark {
 public:
  explicit FRUndoMark(const MOD_BODY& body) : m_body(body) { m_undo.SetMark(body); }
  ~FRUndoMark() {
    if (!m_kept) m_undo.Rollback(m_body);
    m_undo.DeleteMark(m_body);
  }
  FRUndoMark(const FRUndoMark&) = delete;
  FRUndoMark& operator=(const FRUndoMark&) = delete;
  int Keep() {
    m_kept = true;
    return 1;
  }

 private:
  const MOD_BODY m_body;
  MilRollback m_undo;
  bool m_kept = false;
};

/// The answer of `work`; 0 when something is thrown inside.
template <class Work>
int Guarded(const Work& work) {
  try {
    return work();
  } catch (...) {
    return 0;
  }
}
