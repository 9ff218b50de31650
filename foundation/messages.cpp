#include "fr/foundation/messages.h"

#include <algorithm>
#include <vector>

namespace {

/// All catalogues by their index, null where a host has taken its own away again.
struct Registry {
  std::vector<FRMessageModule*> modules;
  int spread = 10;  // between the first codes of two catalogues; above every row count
};

/// Made by the first catalogue, and so outlives them all.
Registry& TheRegistry() {
  static Registry registry;
  return registry;
}

int CountRows(const FRMessage* rows) {
  int count = 0;
  while (rows && rows[count].name) ++count;
  return count;
}

}  // namespace

FRMessageModule::FRMessageModule(const char* name, const FRMessage* rows)
    : m_name(name), m_count(CountRows(rows)), m_rows(rows) {
  Registry& registry = TheRegistry();
  while (registry.spread <= m_count) registry.spread *= 10;
  m_index = static_cast<int>(registry.modules.size());
  registry.modules.push_back(this);
}

FRMessageModule::~FRMessageModule() {
  std::vector<FRMessageModule*>& modules = TheRegistry().modules;
  std::replace(modules.begin(), modules.end(), this, static_cast<FRMessageModule*>(nullptr));
}

int FRMessageModule::MessageCode(int row) const {
  return (m_index + 1) * TheRegistry().spread + row;
}

FRMessage FRMessageModule::GetMsg(int row) const {
  return row >= 0 && row < m_count ? m_rows[row] : FRMessage{};
}

FRMessageModule* FRGetModule(int code) {
  const Registry& registry = TheRegistry();
  const int index = code / registry.spread - 1;
  const bool known = index >= 0 && index < static_cast<int>(registry.modules.size());
  return known ? registry.modules[index] : nullptr;
}

FRMessage FRGetMessage(int code) {
  if (code == 0) return {"SUCCESS", nullptr};
  const FRMessageModule* module = FRGetModule(code);
  return module ? module->GetMsg(code % TheRegistry().spread) : FRMessage{};
}

const char* FRGetModuleName(int code) {
  const FRMessageModule* module = FRGetModule(code);
  return module ? module->GetModuleName() : nullptr;
}

int FRMessageCode(FRMsg message) {
  constexpr int kSpread = 100;  // of the enumerators
  const int code = static_cast<int>(message);
  return code / kSpread * TheRegistry().spread + code % kSpread;
}
