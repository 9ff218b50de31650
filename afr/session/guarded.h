#pragma once

#include "fr/foundation.h"

/// The answer of `work`. Whatever is thrown in it becomes a notification and the answer of a failure.
template <class Answer, class Work>
Answer AfrGuarded(Answer failure, const Work& work) {
  try {
    return work();
  } catch (...) {
    int none = 0;
    afr_notify_application(FRMsg::AFR_EXCEPTION, &none);
    return failure;
  }
}
