#pragma once

#include "foundation/guarded_call.h"

/// Whether the host wants to go on.
inline bool FRHoleMayGoOn() {
  return afr_notify_application(FRMsg::ABORT_STATUS, nullptr) != 0;
}

/// Whatever is thrown inside becomes the module's exception code.
template <class Work>
FROutcome FRHoleGuardedCall(const Work& work) {
  return FRGuardedCall(FRMsg::FRHOLE_ERROR_exception, work);
}

/// The frame of the functions that process data: the host is asked before the work and
/// again after it, and an answer of 0 replaces the outcome.
template <class Work>
FROutcome FRHoleAbortableCall(const Work& work) {
  return FRHoleGuardedCall([&]() -> FROutcome {
    if (!FRHoleMayGoOn()) return FRMsg::FRHOLE_ERROR_termination;
    const FROutcome outcome = FRHoleGuardedCall(work);
    return FRHoleMayGoOn() ? outcome : FROutcome(FRMsg::FRHOLE_ERROR_termination);
  });
}
