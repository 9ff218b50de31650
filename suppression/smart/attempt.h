#pragma once

#include "suppression/smart/run.h"
#include "suppression/undo_mark.h"

/// One way of closing a hole. Unless it is kept, the next one starts from a sound hole: the
/// body, the list of created faces and how far the other holes are become what they were.
class FRAttempt {
 public:
  explicit FRAttempt(FRSmartRun& run) : m_run(run), m_createdFaces(run.createdFaces), m_undo(run.body) {
    for (const auto& hole : run.loopHoles) m_holes.push_back({hole->done, hole->inProcess});
  }
  ~FRAttempt() {
    if (m_kept) return;
    m_run.createdFaces = m_createdFaces;
    for (std::size_t i = 0; i < m_holes.size(); ++i) {
      m_run.loopHoles[i]->done = m_holes[i].done;
      m_run.loopHoles[i]->inProcess = m_holes[i].inProcess;
    }
  }
  FRAttempt(const FRAttempt&) = delete;
  FRAttempt& operator=(const FRAttempt&) = delete;
  int Keep() {
    m_kept = true;
    return m_undo.Keep();
  }

 private:
  struct Progress {
    bool done, inProcess;
  };
  FRSmartRun& m_run;
  const AFREntList<FRFACE> m_createdFaces;
  std::vector<Progress> m_holes;
  FRUndoMark m_undo;
  bool m_kept = false;
};
