#pragma once

#include "fr/foundation.h"

/// The frame of every function of the module's interface: whatever is thrown inside
/// becomes a notice and the module's exception code.
template <class Work>
FROutcome CflGuardedCall(const Work& work) {
  try {
    work();
    return {};
  } catch (...) {
    int none = 0;
    afr_notify_application(FRMsg::AFR_EXCEPTION, &none);
    return FRMsg::CFL_ERROR_exception;
  }
}
