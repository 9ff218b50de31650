#pragma once

#include <type_traits>

#include "fr/foundation.h"

// The frame of the functions that a host calls: nothing that is thrown inside gets out.

/// The outcome that `work` returns; success when it returns nothing.
template <class Work>
FROutcome FROutcomeOf(const Work& work) {
  if constexpr (std::is_void_v<decltype(work())>) {
    work();
    return {};
  } else {
    return work();
  }
}

template <class Work>
FROutcome FRGuardedCall(FRMsg failure, const Work& work) {
  try {
    return FROutcomeOf(work);
  } catch (...) {
    return failure;
  }
}

/// To be called where an exception was caught. A host that throws at this too isn't heard.
inline void FRTellOfException() {
  try {
    int none = 0;
    afr_notify_application(FRMsg::AFR_EXCEPTION, &none);
  } catch (...) {
    return;
  }
}

/// The host is told of the exception as well.
template <class Work>
FROutcome FRReportedCall(FRMsg failure, const Work& work) {
  try {
    return FROutcomeOf(work);
  } catch (...) {
    FRTellOfException();
    return failure;
  }
}
