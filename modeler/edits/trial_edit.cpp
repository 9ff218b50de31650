#include "modeler/edits/trial_edit.h"

#include "modeler/edits/journal.h"

struct TrialEdit::Undone {
  Journal::Changes changes;
};

TrialEdit::TrialEdit(const MOD_BODY& body) : m_body(body) {
  if (const MDLBody* record = Live(body)) m_mark = record->journal->SetMark();
}

TrialEdit::~TrialEdit() {
  const MDLBody* record = Live(m_body);
  if (!record || !m_mark) return;
  record->journal->Rollback(m_mark);
  record->journal->DeleteMark(m_mark);
}

ChangedFaces TrialEdit::Changed() const {
  return m_body.data()->journal->FacesChangedSinceMark();
}

void TrialEdit::TakeBack() {
  if (const MDLBody* record = Live(m_body); record && m_mark)
    m_undone.reset(new Undone{record->journal->TakeBack(m_mark)});
}

bool TrialEdit::Repeat() {
  const MDLBody* record = Live(m_body);
  return record && m_undone && record->journal->Redo(m_mark, m_undone->changes);
}

void TrialEdit::Keep() {
  if (const MDLBody* record = Live(m_body)) record->journal->DeleteMark(m_mark);
  m_mark = 0;
}
