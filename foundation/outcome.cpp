#include "fr/foundation/outcome.h"

FRErrorInfo::~FRErrorInfo() = default;

void FROutcome::debug(FILE* file) const {
  if (!file) return;
  if (ok()) {
    std::fprintf(file, "Outcome: ok\n");
  } else {
    std::fprintf(file, "Outcome: error number %d\n", m_code);
  }
}
