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
  while (!marks_.empty()) DeleteMark(MOD_BODY(marks_.back().body));
}

int MilRollback::SetMark(const MOD_BODY& body) {
  MDLBody* record = Live(body);
  if (!record) return 0;
  marks_.push_back({body, record->journal->SetMark()});
  return 1;
}

int MilRollback::Rollback(const MOD_BODY& body) {
  MDLBody* record = Live(body);
  const auto mark = LastMarkOn(marks_, body);
  return record && mark != marks_.rend() && record->journal->Rollback(mark->serial);
}

int MilRollback::DeleteMark(const MOD_BODY& body) {
  const auto mark = LastMarkOn(marks_, body);
  if (mark == marks_.rend()) return 0;
  const int serial = mark->serial;
  marks_.erase(std::next(mark).base());
  MDLBody* record = Live(body);
  return record && record->journal->DeleteMark(serial);
}

int MilRollback::IsRollback(const MOD_BODY& body) const {
  MDLBody* record = Live(body);
  const auto mark = LastMarkOn(marks_, body);
  return record && mark != marks_.rend() && record->journal->Has(mark->serial);
}
