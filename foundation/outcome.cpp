#include "fr/foundation/outcome.h"

FRErrorInfo::~FRErrorInfo() = default;

const char* FROutcome::GetModuleName() const {
  const FRMessageModule* module = FRGetModule(m_code);
  return module ? module->GetModuleName() : nullptr;
}

void FROutcome::debug(FILE* file) const {
  if (ok()) {
    std::fprintf(file, "Outcome: ok\n");
  } else {
    std::fprintf(file, "Outcome: error number %d\n", m_code);
  }
}
