#include <algorithm>

#include "fr/modeler/body.h"
#include "modeler/edits/journal.h"

namespace {

template <class Marks>
auto LastMarkOn(Marks& marks, const MOD_BODY& body) {
  return std::find_if(marks.rbegin(), marks.rend(), [&](const auto& mark) { return mark.body == body; });
}

}  // namespace

MilRollback::~MilRollback() {
  while (!m_marks.empty()) DeleteMark(MOD_BODY(m_marks.back().body));
}

int MilRollback::SetMark(const MOD_BODY& body) {
  MDLBody* record = Live(body);
  if (!record) return 0;
  m_marks.push_back({body, record->journal->SetMark()});
  return 1;
}

int MilRollback::Rollback(const MOD_BODY& body) {
  MDLBody* record = Live(body);
  const auto mark = LastMarkOn(m_marks, body);
  return record && mark != m_marks.rend() && record->journal->Rollback(mark->serial);
}

int MilRollback::DeleteMark(const MOD_BODY& body) {
  const auto mark = LastMarkOn(m_marks, body);
  if (mark == m_marks.rend()) return 0;
  const int serial = mark->serial;
  m_marks.erase(std::next(mark).base());
  MDLBody* record = Live(body);
  return record && record->journal->DeleteMark(serial);
}

int MilRollback::IsRollback(const MOD_BODY& body) const {
  MDLBody* record = Live(body);
  const auto mark = LastMarkOn(m_marks, body);
  return record && mark != m_marks.rend() && record->journal->Has(mark->serial);
}
